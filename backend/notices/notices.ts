import type { FamilyNotice } from '@/domain/notices/family-notice'
import { DAY, localTime } from '../core/clock'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'

interface Notice extends Row {
  accountId: number
  type: FamilyNotice['type']
  title: string
  content: string
  read: boolean
  created_at: string
}

export const notices = collection<Notice>('notices', ['accountId'])

/** Leaves an account a notice. */
export const tell = (
  db: Db,
  accountId: number,
  notice: Pick<Notice, 'type' | 'title' | 'content'>,
  now: number,
) => db(notices).insert({ ...notice, accountId, read: false, created_at: localTime(now) })

export const unreadCountOf = (db: Db, accountId: number) =>
  db(notices).count({ accountId, read: false })

export const noticesArea: Area = {
  name: 'notices',
  routes(api) {
    for (const role of ['family', 'caregiver'] as const) {
      const path = `/api/v1/${role}/notifications`

      api.get(path, role, ({ db, caller }): FamilyNotice[] =>
        db(notices)
          .list({ accountId: caller.id })
          .sort((a, b) => b.created_at.localeCompare(a.created_at) || b.id - a.id)
          .map((one) => pick(one, ['id', 'type', 'title', 'content', 'read', 'created_at'])),
      )

      api.post(`${path}/read`, role, ({ db, caller }) => {
        for (const { id } of db(notices).list({ accountId: caller.id, read: false })) {
          db(notices).update(id, { read: true })
        }
        return { ok: true }
      })
    }
  },
  seedsAfter: ['orders', 'reviews'],
  seed(db, { now }) {
    const yesterday = localTime(now - DAY)
    for (const { id } of db(notices).list(({ created_at }) => created_at < yesterday)) {
      db(notices).update(id, { read: true })
    }
  },
}
