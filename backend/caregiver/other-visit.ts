import { isStillHers, statusesThat } from '@/core/status/order-status'
import { startOf } from '../catalog/activities'
import { MINUTE } from '../core/clock'
import { among, type Db } from '../core/store'
import { hostedSessions } from '../orders/activity-hosts'
import { sessionText, visitText } from '../orders/order-notices'
import { bookedMinutes, type OrderRecord, serviceOrders, visitTime } from '../orders/order-record'

const endOf = (order: OrderRecord) => visitTime(order) + bookedMinutes(order) * MINUTE

/**
 * The visit or activity at which she is, or to which she is on her way, when this one takes place. Of
 * visits those count that she has accepted, at their booked hours, unless a caller says otherwise.
 */
export function otherVisitOf(
  db: Db,
  caregiver_id: number,
  order: OrderRecord,
  isHers = isStillHers,
  asItIs = (visit: OrderRecord) => visit,
) {
  const isMeanwhile = (other: OrderRecord) =>
    visitTime(other) < endOf(order) && visitTime(order) < endOf(other)
  const visit = db(serviceOrders).find(
    { caregiver_id, status: among(statusesThat(isHers)) },
    (other) => other.id !== order.id && isMeanwhile(asItIs(other)),
  )
  if (visit) {
    const where = visit.elder ? `在${visit.elder.name}家` : '另有上门'
    return `${visitText(asItIs(visit))}${where}服务`
  }
  const session = hostedSessions(db, caregiver_id, visitTime(order)).find(
    (one) => one.id !== order.session_id && startOf(one) < endOf(order),
  )
  return session && `负责${sessionText(session)}`
}
