import { cityIdOf, isKeptFromOrders, mayTakeOrders } from '../caregiver/standing'
import { readConfigs } from '../console/configs'
import { accounts } from '../core/auth'
import { MINUTE } from '../core/clock'
import type { Db } from '../core/store'
import { cancelRequestOf, openCancelRequest } from './cancel-request-record'
import { offerOrder } from './dispatch'
import { DISPATCH_SCHEDULE } from './dispatch-settings'
import { moveOrder } from './order-moves'
import { isHospitals, keptUntil, lastCall, type OrderRecord, serviceOrders } from './order-record'
import { endPushes } from './pushes'

/**
 * Passes on what was assigned to somebody who does not answer, and asks the families for whom nobody
 * has come forward by the visit's hour to move it or to call it off.
 */
export function endUnanswered(db: Db, now: number) {
  const waiting = db(serviceOrders).list(
    { status: 'pending_dispatch' },
    (order) =>
      !isHospitals(order) && order.made?.lapse === undefined && !openCancelRequest(db, order.id),
  )
  for (const order of waiting) {
    if (lastCall(order) <= now) {
      endPushes(db, order)
      const changes = { caregiver_id: undefined, was_rejected: undefined }
      moveOrder(db, order, 'lapse', { now, changes })
    } else if (isIgnored(db, order, now)) {
      const changes = { caregiver_id: undefined, ...offerOrder(db, order, now) }
      moveOrder(db, order, 'passOn', { now, changes })
    }
  }
}

/**
 * An assigned caregiver has as long to answer as those to whom orders are pushed, and longer to keep
 * her family of each week.
 */
function isIgnored(db: Db, order: OrderRecord, now: number) {
  const { id, caregiver_id, events, city_id } = order
  const asked = events.findLast(({ event }) => event === 'dispatched')
  if (caregiver_id === undefined || !asked) return false
  const { push_timeout_min } = readConfigs(db, DISPATCH_SCHEDULE)
  // The time starts anew after a request to cancel: she could not answer while it was open.
  const { handled_at = asked.created_at } = cancelRequestOf(db, id) ?? {}
  const since = Math.max(Date.parse(asked.created_at), Date.parse(handled_at))
  const canAnswer = mayTakeOrders(db, db(accounts).get(caregiver_id), now)
  const kept = canAnswer ? keptUntil(order, since) : undefined
  const isLate = Math.max(since + push_timeout_min * MINUTE, kept ?? 0) <= now
  const hasMovedAway = cityIdOf(db, caregiver_id) !== city_id
  return isLate || hasMovedAway || isKeptFromOrders(db, caregiver_id, now)
}
