import { catalogItems } from '../catalog/items'
import { own } from '../core/answer'
import type { Account } from '../core/auth'
import { MINUTE } from '../core/clock'
import type { Db } from '../core/store'
import { receiveLatePayments } from '../payments/payments'
import { moveOrder } from './order-moves'
import { type OrderRecord, serviceOrders } from './order-record'

interface Asked {
  db: Db
  now: number
  caller: Account
  params: Record<string, string>
}

/** The order of a request's path, as it is by now: the family's own. */
export function familyOrder({ db, now, caller, params }: Asked): OrderRecord {
  catchUp(db, now)
  return own(db(serviceOrders).get(Number(params.id)), ({ accountId }) => accountId === caller.id)
}

/** What has happened to orders by itself: late payments came in, activities began and ended. */
export function catchUp(db: Db, now: number) {
  receiveLatePayments(db, now)
  for (const order of db(serviceOrders).list({ order_type: 'activity' })) {
    const { status, scheduled_date, scheduled_time, items_snapshot } = order
    if (status !== 'booked' && status !== 'in_service') continue
    const begin = Date.parse(`${scheduled_date}T${scheduled_time}:00+08:00`)
    const minutes = db(catalogItems).get(items_snapshot[0]?.id ?? 0)?.duration_min ?? 120
    const end = begin + minutes * MINUTE
    if (status === 'booked' && begin <= now) moveOrder(db, order, 'beginActivity', { now: begin })
    if (end <= now) moveOrder(db, order, 'endActivity', { now: end })
  }
}
