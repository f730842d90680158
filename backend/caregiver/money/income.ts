import { localTime } from '../../core/clock'
import { cents, moneyText, yuan } from '../../core/money'
import type { Db } from '../../core/store'
import { tell } from '../../notices/notices'
import { type OrderRecord, visitCents } from '../../orders/order-record'
import { balanceOf, incomeOf, settlements } from './books'

const CAREGIVER_RATIO = 0.65

/** The travel subsidy is part of the total, and goes to the caregiver whole. */
export function splitOf(total_cents: number, travel_cents: number) {
  return {
    total_cents,
    travel_cents,
    caregiver_ratio: CAREGIVER_RATIO,
    caregiver_cents: Math.round((total_cents - travel_cents) * CAREGIVER_RATIO) + travel_cents,
  }
}

const splitOfOrder = (order: OrderRecord) =>
  splitOf(visitCents(order), cents(order.travel_fee ?? 0))

/** What the visit will earn, in yuan. */
export const estimatedIncome = (order: OrderRecord) => yuan(splitOfOrder(order).caregiver_cents)

/** Credits a completed order to its caregiver, once. */
export function bookIncome(db: Db, order: OrderRecord, now: number) {
  const { id: order_id, order_no, caregiver_id } = order
  if (caregiver_id === undefined || db(settlements).find({ order_id })) return
  const { caregiver_cents } = db(settlements).insert({
    caregiver_id,
    order_id,
    order_no,
    settle_status: 'settled',
    ...splitOfOrder(order),
    created_at: localTime(now),
  })
  const content = `订单 ${order_no} 已完工，${moneyText(caregiver_cents)} 已计入余额`
  tell(db, caregiver_id, { type: 'order', title: '收入已结算', content }, now)
}

/**
 * Takes back the caregiver's share of a refund, at the ratio at which it was earned. The travel
 * subsidy stays. What was withdrawn already is made up from later income.
 */
export function reverseIncome(db: Db, order_id: number, refundCents: number, now: number) {
  const booked = db(settlements).find({ order_id })
  if (!booked) return
  const { caregiver_id, order_no, caregiver_ratio, travel_cents } = booked
  const left = db(settlements).sum(incomeOf, { order_id }) - travel_cents
  const taken = Math.min(Math.round(refundCents * caregiver_ratio), left)
  db(settlements).insert({
    caregiver_id,
    order_id,
    order_no,
    settle_status: 'reversed',
    total_cents: -refundCents,
    travel_cents: 0,
    caregiver_ratio,
    caregiver_cents: -taken,
    created_at: localTime(now),
  })
  const content = `订单 ${order_no} 的未完成项目已退款给家属，对应分成 ${moneyText(taken)} 已从余额扣回`
  tell(db, caregiver_id, { type: 'order', title: '退款冲正', content }, now)
}

/** What the caregiver could withdraw, in yuan. */
export const availableOf = (db: Db, accountId: number) => yuan(balanceOf(db, accountId).available)

/** In yuan, with that day's reversals. `day` is "YYYY-MM-DD". */
export const incomeOn = (db: Db, accountId: number, day: string) =>
  yuan(
    db(settlements).sum(incomeOf, { caregiver_id: accountId }, ({ created_at }) =>
      created_at.startsWith(day),
    ),
  )
