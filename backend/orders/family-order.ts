import { ownOr404 } from '../core/answer'
import type { Account } from '../core/auth'
import type { Db } from '../core/store'
import { type OrderRecord, serviceOrders } from './order-record'

interface Asked {
  db: Db
  caller: Account
  params: Record<string, string>
}

/** The order of a request's path, which must be the family's own: any other is 404. */
export function familyOrder({ db, caller, params }: Asked): OrderRecord {
  return ownOr404(
    db(serviceOrders).get(Number(params.id)),
    ({ accountId }) => accountId === caller.id,
  )
}
