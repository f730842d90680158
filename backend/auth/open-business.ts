import { balanceOf } from '../caregiver/money/books'
import { IN_TRIP } from '../caregiver/order-fit'
import { Refusal } from '../core/answer'
import type { Account } from '../core/auth'
import { moneyText } from '../core/money'
import { among, type Db } from '../core/store'
import { mallOrders } from '../mall/order-record'
import type { OrderStatus } from '../orders/order-moves'
import { serviceOrders } from '../orders/order-record'

const TO_SERVE: OrderStatus[] = ['pending_dispatch', 'booked', ...IN_TRIP]
const UNFINISHED: OrderStatus[] = ['pending_payment', ...TO_SERVE, 'refunding']

/** Nobody leaves while an elder waits for a visit, or goods or money are on their way. */
export function refuseWithOpenBusiness(db: Db, { id, role }: Account) {
  const services = db(serviceOrders).count(
    role === 'caregiver'
      ? { caregiver_id: id, status: among(TO_SERVE) }
      : { accountId: id, status: among(UNFINISHED) },
  )
  const paidFor = among(['pending_shipment', 'shipped', 'refunding'] as const)
  const open = services + db(mallOrders).count({ accountId: id, status: paidFor })
  if (open > 0) {
    throw new Refusal(409, 'OPEN_ORDERS', `您还有 ${open} 个未完成的订单，请处理完后再注销`)
  }
  const { frozen, unpaid, available } = balanceOf(db, id)
  if (frozen + unpaid > 0) {
    throw new Refusal(409, 'WITHDRAW_PENDING', '您有一笔提现正在审核或打款，请到账后再注销')
  }
  if (available > 0) {
    const text = `您还有 ${moneyText(available)} 未提现，请先提现到账后再注销，无法提现请联系客服`
    throw new Refusal(409, 'BALANCE_LEFT', text)
  }
}
