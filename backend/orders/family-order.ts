import { catalogItems } from '../catalog/items'
import { ownOr404 } from '../core/answer'
import type { Account } from '../core/auth'
import { localDate, MINUTE } from '../core/clock'
import { among, type Db } from '../core/store'
import { bookSplit } from '../finance/splits'
import { receiveLatePayments } from '../payments/payments'
import { moveOrder } from './order-moves'
import { type OrderRecord, serviceOrders, visitTime } from './order-record'
import { expirePushes } from './pushes'

interface Asked {
  db: Db
  now: number
  caller: Account
  params: Record<string, string>
}

/** The order of a request's path, as it is by now: the family's own. */
export function familyOrder({ db, now, caller, params }: Asked): OrderRecord {
  catchUp(db, now)
  return ownOr404(
    db(serviceOrders).get(Number(params.id)),
    ({ accountId }) => accountId === caller.id,
  )
}

/**
 * What has happened to orders by itself: late payments came in, pushes ran out, activities began
 * and ended.
 */
export function catchUp(db: Db, now: number) {
  receiveLatePayments(db, now)
  expirePushes(db, now)
  const today = localDate(now)
  const due = db(serviceOrders).list(
    { order_type: 'activity', status: among(['booked', 'in_service']) },
    ({ scheduled_date = today }) => scheduled_date <= today,
  )
  for (const order of due) {
    const { status, items_snapshot } = order
    const begin = visitTime(order)
    const minutes = db(catalogItems).get(items_snapshot[0]?.id ?? 0)?.duration_min ?? 120
    const end = begin + minutes * MINUTE
    if (status === 'booked' && begin <= now) moveOrder(db, order, 'beginActivity', { now: begin })
    const ended = end <= now && moveOrder(db, order, 'endActivity', { now: end })
    if (ended) bookSplit(db, ended, end)
  }
}
