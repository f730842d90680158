import type { CaregiverNotice, NoticeTopic } from '@/domain/notices/caregiver-notice'
import type { FamilyNotice } from '@/domain/notices/family-notice'
import type { Account } from '../core/auth'
import { DAY, localTime } from '../core/clock'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { mallOrders } from '../mall/order-record'
import { serviceOrders } from '../orders/order-record'

interface Notice extends Row {
  accountId: number
  type: FamilyNotice['type']
  title: string
  content: string
  read: boolean
  created_at: string
  /** The service order that it is about. */
  order_id?: number
  mall_order_id?: number
  complaint_id?: number
  ticket_id?: number
  /** Where a caregiver sees to it, when it is about no order. */
  topic?: NoticeTopic
  plan_id?: number
  /** The elder whose assessment it is about. */
  elder_id?: number
  /** The review that it quotes: deleted, it takes the notice along. */
  review_id?: number
  /** The order of whose chat it tells: opened, that takes the notice along. */
  chat_id?: number
}

export const notices = collection<Notice>('notices', ['accountId'])

/** Leaves an account a notice. */
export const tell = (
  db: Db,
  accountId: number,
  notice: Omit<Notice, 'id' | 'accountId' | 'read' | 'created_at'>,
  now: number,
) => db(notices).insert({ ...notice, accountId, read: false, created_at: localTime(now) })

/** Takes back what an account was told of something that is gone, or done. */
export function untell(db: Db, accountId: number, isOfIt: (notice: Notice) => boolean) {
  for (const { id } of db(notices).list({ accountId }, isOfIt)) db(notices).remove(id)
}

/** Marks the notices of an order as read for somebody who takes a step on it. */
export function settleNotices(db: Db, accountId: number, order_id: number) {
  const isSettled = (one: Notice) => one.order_id === order_id && !one.read
  for (const { id } of db(notices).list({ accountId }, isSettled)) {
    db(notices).update(id, { read: true })
  }
}

export const unreadCountOf = (db: Db, accountId: number) =>
  db(notices).count({ accountId, read: false })

/** A caregiver cannot open an order that has gone to another. */
function isOpenTo(db: Db, { id }: Account, order_id = 0) {
  const { accountId, caregiver_id } = db(serviceOrders).get(order_id) ?? {}
  return accountId === id || caregiver_id === id
}

/** Whether the family has deleted an order of goods from its list. */
const isDeleted = (db: Db, id = 0) => db(mallOrders).get(id)?.is_deleted === true

export const noticesArea: Area = {
  name: 'notices',
  routes(api) {
    for (const role of ['family', 'caregiver'] as const) {
      const path = `/api/v1/${role}/notifications`

      api.get(path, role, ({ db, caller, query }): (FamilyNotice & CaregiverNotice)[] =>
        db(notices)
          .list({ accountId: caller.id, ...(query.get('unreadOnly') === '1' && { read: false }) })
          .sort((a, b) => b.created_at.localeCompare(a.created_at) || b.id - a.id)
          .map((one) => ({
            ...pick(one, ['id', 'type', 'title', 'content', 'read', 'created_at']),
            ...pick(one, ['complaint_id', 'plan_id', 'elder_id', 'ticket_id', 'topic', 'chat_id']),
            mall_order_id: isDeleted(db, one.mall_order_id) ? undefined : one.mall_order_id,
            order_id: isOpenTo(db, caller, one.order_id) ? one.order_id : undefined,
          })),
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
