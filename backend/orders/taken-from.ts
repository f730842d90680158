import type { Db } from '../core/store'
import { orderComplaints } from './complaints'
import type { OrderRecord } from './order-record'
import { isTakenBackFrom } from './steps'

/**
 * Whether the desk wants somebody else than this caregiver to come: she does not take the visit by
 * herself, whatever its hour. Nor does she take the later ones of its package when the family has
 * complained about her; otherwise she may only have been ill that week.
 */
export const isTakenFrom = (db: Db, order: OrderRecord, accountId: number) =>
  order.taken_from?.includes(accountId) === true &&
  (isTakenBackFrom(order, accountId) || isAccused(db, order, accountId))

/** Whether a complaint of the order's family about a caregiver stands, or may yet. */
const isAccused = (db: Db, { accountId }: OrderRecord, caregiver_id: number) =>
  db(orderComplaints).find(
    { accountId, caregiver_id },
    ({ resultType }) => resultType !== 'rejected',
  ) !== undefined
