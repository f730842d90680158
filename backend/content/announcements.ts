import type { AppRole } from '@/core/logins/saved-logins'
import { localDate } from '../core/clock'
import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'

/** One line of news for the users of an app. */
interface Announcement extends Row {
  role: AppRole
  text: string
  linkType: 'page' | 'url' | null
  /** A path of the app, or a web address. */
  linkValue: string | null
  /** None for all cities. */
  cityId: number | null
  enabled: boolean
  sort: number
  /** "YYYY-MM-DD", both days included; null for no bound. */
  startAt: string | null
  endAt: string | null
}

const announcementRecords = collection<Announcement>('announcements')

export const announcements: Area = {
  name: 'announcements',
  routes(api) {
    api.get('/api/v1/announcements', 'public', ({ db, now, query }) => {
      const cityId = Number(query.get('cityId')) || null
      const today = localDate(now)
      const list = db(announcementRecords)
        .list({ role: query.get('role') as AppRole, enabled: true })
        .filter((one) => one.cityId === null || one.cityId === cityId)
        .filter(({ startAt, endAt }) => (startAt ?? '') <= today && today <= (endAt ?? '9999'))
        .sort((a, b) => a.sort - b.sort)
        .map(({ id, text, linkType, linkValue }) => ({ id, text, linkType, linkValue }))
      return { announcements: list }
    })
  },
  seed(db) {
    const always = { cityId: null, enabled: true, startAt: null, endAt: null }
    for (const [index, one] of SAMPLES.entries()) {
      db(announcementRecords).insert({ ...always, ...one, sort: index })
    }
  },
}

const SAMPLES: Pick<Announcement, 'role' | 'text' | 'linkType' | 'linkValue'>[] = [
  {
    role: 'family',
    text: '护理员上门前都会出示证件，请核对后再开门',
    linkType: null,
    linkValue: null,
  },
  {
    role: 'family',
    text: '出院回家第一周怎么照护？看看院后过渡服务',
    linkType: 'page',
    linkValue: '/family/category?categoryId=2',
  },
  {
    role: 'caregiver',
    text: '上门请佩戴工牌，服务全程开启录音',
    linkType: null,
    linkValue: null,
  },
]
