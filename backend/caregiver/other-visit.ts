import { isStillHers, statusesThat } from '@/core/status/order-status'
import { startOf } from '../catalog/activities'
import { MINUTE } from '../core/clock'
import { among, type Db } from '../core/store'
import { hostedSessions } from '../orders/activity-hosts'
import { sessionText, visitText } from '../orders/order-notices'
import { bookedMinutes, type OrderRecord, serviceOrders, visitTime } from '../orders/order-record'

const endOf = (order: OrderRecord) => visitTime(order) + bookedMinutes(order) * MINUTE

const acceptedBy = (db: Db, caregiver_id: number) =>
  db(serviceOrders).list({ caregiver_id, status: among(statusesThat(isStillHers)) })

/**
 * The visit or activity at which she is, or to which she is on her way, when this one takes place. Of
 * visits those count that she has accepted, at their booked hours, or others that are given.
 */
export function otherVisitOf(
  db: Db,
  caregiver_id: number,
  order: OrderRecord,
  visits = acceptedBy(db, caregiver_id),
) {
  const visit = visits.find(
    (other) =>
      other.id !== order.id && visitTime(other) < endOf(order) && visitTime(order) < endOf(other),
  )
  if (visit) return `${visitText(visit)}${visit.elder ? `在${visit.elder.name}家` : '另有上门'}服务`
  const session = hostedSessions(db, caregiver_id, visitTime(order)).find(
    (one) => one.id !== order.session_id && startOf(one) < endOf(order),
  )
  return session && `负责${sessionText(session)}`
}
