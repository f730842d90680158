import type {
  CaregiverOnlineDetail,
  OnlineCaregiverRow,
} from '@/console/elders/online/online-types'
import { RECORD_KEEPERS, REVIEWERS } from '@/console/shell/rights'
import { type Account, accounts } from '../../core/auth'
import { localTime } from '../../core/clock'
import { maskedIdCardNo, maskedPhone } from '../../core/masks'
import { yuan } from '../../core/money'
import type { Area } from '../../core/platform'
import type { Cities } from '../../core/scope'
import type { Db } from '../../core/store'
import { type Presence, presenceOf, whoIsPresent } from '../../device/presence'
import { cardAnswer } from '../../identity/card-answer'
import { lastPlaceOf } from '../../location/reports'
import { serviceOrders } from '../../orders/order-record'
import { banOf } from '../bars'
import { scoreOf } from '../behavior-score'
import { balanceOf } from '../money/books'
import { ratingOf } from '../received-reviews'
import { recordOf } from '../record'
import { cityIdOf } from '../standing'
import { awaitsArea, ownCaregiver, workplaceOf } from './caregiver-rows'

/** The codes of this panel differ from those of the records. */
const STATUS_CODES: Record<string, string> = { approved: 'active', none: 'draft' }
const FACE_CODES = { passed: 'passed', rejected: 'failed', none: 'pending' }

/** The caregivers whose app is open just now. */
export const onlineCaregiverRows = ({ db, now, cities }: { db: Db; now: number; cities: Cities }) =>
  whoIsPresent(db, now).flatMap((presence): OnlineCaregiverRow[] => {
    const account = db(accounts).get(presence.id)
    if (account?.role !== 'caregiver' || !cities.has(cityIdOf(db, account.id))) return []
    const { city_name: city, area_name } = workplaceOf(db, account.id)
    const who = { id: account.id, ...whoIs(db, account, now), ...timesOf(presence) }
    return [{ ...who, city, area_name, service_count: acceptedCount(db, account.id) }]
  })

export const onlineCaregivers: Area = {
  name: 'online-caregivers',
  routes(api) {
    api.get('/api/v1/admin/caregivers/:id/online-detail', RECORD_KEEPERS, (call) => {
      const { db, now, may, params } = call
      const account = ownCaregiver(call, params.id)
      const { id, createdAt, registerIp, lastLogin, profile } = account
      const record = recordOf(db, id)
      const first = lastPlaceOf(db, id, 'register')
      const last = lastPlaceOf(db, id)
      return {
        base: {
          ...whoIs(db, account, now),
          ...workplaceOf(db, id),
          ...timesOf(presenceOf(db, id, now)),
          current_level: scoreOf(db, id).current_level,
          rating: ratingOf(db, id),
          id_verified: profile.idVerified ?? false,
          face_check_status: FACE_CODES[record.faceStatus ?? 'none'],
          created_at: timeOf(createdAt ?? record.appliedAt),
          register_ip: registerIp ?? first?.ip,
          register_city: first?.texts.city,
          last_login: timeOf(lastLogin?.at ?? last?.at),
          last_login_ip: lastLogin?.ip ?? last?.ip,
          last_login_city: last?.texts.city,
          device: last?.texts.userAgent,
          id_card_masked: record.idCardNo && maskedIdCardNo(record.idCardNo),
          id_card_info: cardAnswer(
            { number: record.idCardNo, details: record.idCard?.details },
            may(REVIEWERS),
          ),
        },
        orders: {
          order_count: acceptedCount(db, id),
          done_count: db(serviceOrders).count({ caregiver_id: id, status: 'completed' }),
          total_income: yuan(balanceOf(db, id).income),
        },
      } satisfies CaregiverOnlineDetail
    })
  },
}

function whoIs(db: Db, account: Account, now: number) {
  const { id, phone, profile } = account
  const { realName: name, nickname } = profile
  const status = awaitsArea(db, account) ? 'awaits_area' : (profile.status ?? 'none')
  const code = banOf(db, id, now) ? 'paused' : (STATUS_CODES[status] ?? status)
  return { name, nickname, phone_masked: maskedPhone(phone), status: code }
}

const acceptedCount = (db: Db, caregiver_id: number) =>
  db(serviceOrders).count({ caregiver_id }, ({ status }) => status !== 'pending_dispatch')

const timeOf = (time?: number) => (time === undefined ? undefined : localTime(time))

const timesOf = (presence?: Presence) => ({
  online_since: timeOf(presence?.since),
  last_seen_at: timeOf(presence?.seenAt),
})
