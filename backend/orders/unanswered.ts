import { isKeptFromOrders } from '../caregiver/standing'
import { readConfigs } from '../console/configs'
import { MINUTE } from '../core/clock'
import type { Db } from '../core/store'
import { cancelRequestOf, openCancelRequest } from './cancel-request-record'
import { offerOrder } from './dispatch'
import { DISPATCH_SCHEDULE } from './dispatch-settings'
import { moveOrder } from './order-moves'
import { isHospitals, lastCall, type OrderRecord, serviceOrders } from './order-record'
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

/** An assigned caregiver has as long to answer as those to whom orders are pushed. */
function isIgnored(db: Db, { id, caregiver_id, events }: OrderRecord, now: number) {
  const asked = events.findLast(({ event }) => event === 'dispatched')
  if (caregiver_id === undefined || !asked) return false
  const { push_timeout_min } = readConfigs(db, DISPATCH_SCHEDULE)
  // The time starts anew after a request to cancel: she could not answer while it was open.
  const { handled_at = asked.created_at } = cancelRequestOf(db, id) ?? {}
  const since = Math.max(Date.parse(asked.created_at), Date.parse(handled_at))
  const isLate = since + push_timeout_min * MINUTE <= now
  return isLate || isKeptFromOrders(db, caregiver_id, now)
}
