import { DAY } from '../core/clock'
import type { Db } from '../core/store'
import { settleOrder } from './caregiver-moves'
import { moveOrder } from './order-moves'
import { isHospitals, serviceOrders } from './order-record'
import { stalledAt } from './standstill'

/** How long a family, her desk and a caregiver have to put right what she has left open. */
const GRACE = 3 * DAY

/**
 * Sees to the services whose caregivers do not end or report them: she is reminded once, and after
 * some days the order completes by itself. Its income and the paid visits after it wait for that.
 */
export function endUnfinished(db: Db, now: number) {
  const begun = db(serviceOrders).list(
    { status: 'in_service' },
    (order) => order.caregiver_id !== undefined && !isHospitals(order),
  )
  for (const order of begun) {
    const since = stalledAt(db, order) ?? now
    if (since + GRACE <= now) {
      const changes = { visits_done: (order.visits_done ?? 0) + 1 }
      const completed = moveOrder(db, order, 'completeLeft', { now, changes })
      if (completed) settleOrder(db, completed, now)
    } else if (since < now && order.made?.remind === undefined) {
      moveOrder(db, order, 'remind', { now })
    }
  }
}
