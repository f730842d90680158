import type { TransferList } from '@/console/finance/transfers/transfer-requests'
import { SETTLERS } from '@/console/shell/rights'
import { isBought } from '@/core/status/order-status'
import { ownOr404, Refusal } from '../core/answer'
import { numberField, requiredText } from '../core/body'
import { localTime } from '../core/clock'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import type { Cities } from '../core/scope'
import type { Db } from '../core/store'
import { FINANCE_READERS } from '../finance/sums'
import { cityNameOf } from '../location/cities'
import { moveOrder } from '../orders/order-moves'
import { serviceOrders } from '../orders/order-record'
import { cityOfAccount } from './channels/channel-record'
import { payments } from './payment-record'
import { awaitsTransfer, confirmPayment, dueOf, isTooLateToPay } from './payments'

const TRANSFERS = '/api/v1/admin/finance/transfers'

/** Bank transfers of families: finance alone sees them, on the statement of the account. */
export const transfers: Area = {
  name: 'transfers',
  routes(api) {
    api.get(
      TRANSFERS,
      FINANCE_READERS,
      ({ db, now, cities }): TransferList => ({
        awaited: db(serviceOrders)
          .list({ status: 'pending_payment', city_id: cities.where }, (order) =>
            awaitsTransfer(db, order),
          )
          .map((order) => ({
            ...pick(order, ['id', 'order_no', 'created_at']),
            city_name: cityNameOf(db, order.city_id),
            due: dueOf(order),
            is_overdue: isTooLateToPay(db, order, now),
          })),
        sees_account: cities.reaches(cityOfAccount(db, cities.only)),
      }),
    )

    // Also for an order that has ended, or another sum: what has reached the bank is booked, and goes
    // back where it pays for nothing.
    api.post(TRANSFERS, { ...SETTLERS, action: '确认转账到账' }, (call) => {
      const { db, now, cities, body, logAs } = call
      const order_no = requiredText(body.orderNo, 40, '订单号')
      const bank_ref = requiredText(body.reference, 60, '银行流水号')
      const range = { least: 0.01 }
      const amount = numberField(body.amount, range, '请填写到账金额')
      const order = db(serviceOrders).find({ order_no }, ({ city_id }) => cities.reaches(city_id))
      if (!order) throw new Refusal(404, 'NOT_FOUND', '未找到该订单号，请核对后重试')
      refuseForeignAccount(db, cities, order.city_id)
      const booked = db(payments).find({ bank_ref })
      if (booked) {
        const { order_no: other } = db(serviceOrders).get(booked.order_id!)!
        throw new Refusal(409, 'REFERENCE_TAKEN', `该银行流水号已登记在订单 ${other}`)
      }
      const created_at = localTime(now)
      const payment = db(payments).insert({
        order_id: order.id,
        pay_no: bank_ref,
        bank_ref,
        channel: 'bank',
        amount,
        status: 'open',
        created_at,
      })
      confirmPayment(db, payment.id, now)
      logAs(`订单 ${order_no}，¥${amount}，流水号 ${bank_ref}`)
      const isPaid =
        order.status === 'pending_payment' && isBought(db(serviceOrders).get(order.id)!)
      return { isPaid }
    })

    api.post(`${TRANSFERS}/:id/missing`, { ...SETTLERS, action: '转账未到账' }, (call) => {
      const { db, now, cities, params, logAs } = call
      const found = cities.ownOr404(db(serviceOrders).get(Number(params.id)))
      const order = ownOr404(found, (one) => awaitsTransfer(db, one))
      refuseForeignAccount(db, cities, order.city_id)
      moveOrder(db, order, 'callOff', { now, changes: { cancel_reason: '未收到转账' } })
      logAs(`订单 ${order.order_no}`)
      return { ok: true }
    })
  },
}

/** A city without an account of its own does not see what comes to headquarters'. */
function refuseForeignAccount(db: Db, cities: Cities, cityId?: number) {
  if (cities.reaches(cityOfAccount(db, cityId))) return
  throw new Refusal(403, 'NOT_OWN_ACCOUNT', '本城使用总部收款账户，请由总部财务确认到账')
}
