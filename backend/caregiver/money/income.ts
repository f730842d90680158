import { isOver } from '@/core/status/order-status'
import { cents, moneyText, yuan } from '../../core/money'
import type { Db } from '../../core/store'
import { bookReversal, bookSplit, splitOf } from '../../finance/splits'
import { tell } from '../../notices/notices'
import { extraCaregiver, type OrderRecord } from '../../orders/order-record'
import { balanceOf, incomeOf, settlements } from './books'

/** What the visit will earn, in yuan. */
export const estimatedIncome = (order: OrderRecord) => yuan(splitOf(order).caregiver_cents)

/** The same; of a visit that is over what it has earned, less what was paid back to the family. */
export const incomeFrom = (db: Db, order: OrderRecord) =>
  isOver(order)
    ? yuan(db(settlements).sum(incomeOf, { order_id: order.id }))
    : estimatedIncome(order)

/**
 * What each line of the visit's report would take from that when it was not done and is paid back,
 * in yuan.
 */
export function undoneCosts(order: OrderRecord) {
  const { total_cents, travel_cents, caregiver_cents } = splitOf(order)
  const shared = total_cents - travel_cents
  const share = shared > 0 ? (caregiver_cents - travel_cents) / shared : 0
  const lines = [...order.items_snapshot, extraCaregiver(order) ?? []].flat()
  return lines.map(({ finalPrice = 0 }) =>
    yuan(Math.round(Math.min(cents(finalPrice), shared) * share)),
  )
}

/** Splits a completed order, once, and tells its caregiver. */
export function bookIncome(db: Db, order: OrderRecord, now: number) {
  const booked = bookSplit(db, order, now)
  if (booked?.caregiver_id === undefined) return
  const content = `订单 ${order.order_no} 已完工，${moneyText(booked.caregiver_cents)} 已计入余额`
  tell(db, booked.caregiver_id, { type: 'order', title: '收入已结算', content }, now)
}

/** Takes a refund back from all who shared it. What she has withdrawn is made up from later income. */
export function reverseIncome(db: Db, refund: Parameters<typeof bookReversal>[1], now: number) {
  const reversal = bookReversal(db, refund, now)
  if (reversal?.caregiver_id === undefined) return
  const taken = moneyText(-reversal.caregiver_cents)
  const content = `订单 ${reversal.order_no} 已向家属退款，对应分成 ${taken} 已从余额扣回`
  tell(db, reversal.caregiver_id, { type: 'order', title: '退款冲正', content }, now)
}

/** What the caregiver could withdraw, in yuan. */
export const withdrawableYuan = (db: Db, accountId: number) =>
  yuan(balanceOf(db, accountId).available)

/** What a caregiver has earned on a day ("YYYY-MM-DD"), in yuan and less the day's reversals. */
export const incomeOn = (db: Db, accountId: number, day: string) =>
  yuan(
    db(settlements).sum(incomeOf, { caregiver_id: accountId }, ({ created_at }) =>
      created_at.startsWith(day),
    ),
  )
