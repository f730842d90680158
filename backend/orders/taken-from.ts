import type { Db } from '../core/store'
import { orderComplaints } from './complaints'
import { type OrderRecord, serviceOrders } from './order-record'

/**
 * Whether somebody else than this caregiver is to come: she does not take the visit by herself, whatever
 * its hour.
 */
export const isTakenFrom = (db: Db, order: OrderRecord, accountId: number) =>
  order.taken_from?.includes(accountId) === true || isReplaced(db, order, accountId)

/**
 * Whether a package goes on without a caregiver about whom its family has complained. Who is only
 * asked first no more may have been ill, and takes its later visits like everybody else.
 */
export function isReplaced(db: Db, { accountId, series }: OrderRecord, caregiver_id: number) {
  if (!series || series.caregiver_ids?.includes(caregiver_id)) return false
  const isOfPackage = (order_id: number) =>
    db(serviceOrders).get(order_id)?.series?.first_id === series.first_id
  const complaint = db(orderComplaints).find(
    { accountId, caregiver_id },
    ({ order_id, resultType }) => resultType !== 'rejected' && isOfPackage(order_id),
  )
  return complaint !== undefined
}
