import type { Db } from '../core/store'
import { receiveLatePayments } from '../payments/payments'
import { closeOrder, isStockHoldOver } from './order-moves'
import { mallOrders } from './order-record'

/** What time has done to orders and stock. Whoever reads either calls this first. */
export function catchUp(db: Db, now: number) {
  receiveLatePayments(db, now)
  for (const order of db(mallOrders).list({ status: 'pending_payment' }, (one) =>
    isStockHoldOver(one, now),
  )) {
    closeOrder(db, order, 'cancelled')
  }
}
