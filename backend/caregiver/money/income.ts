import { cents } from '../../catalog/pricing'
import { localTime } from '../../core/clock'
import { collection, type Db, type Row } from '../../core/store'
import type { OrderRecord } from '../../orders/order-record'

/** What an order has earned its caregiver, or what a refund has taken back. Amounts in cents. */
export interface Settlement extends Row {
  caregiver_id: number
  order_id: number
  order_no: string
  order_total: number
  caregiver_ratio: number
  /** With the travel subsidy; negative for a reversal. */
  caregiver_amount: number
  travel_fee: number
  /** The refund that this reverses. */
  refund_id?: number
  created_at: string
}

export const settlements = collection<Settlement>('settlements')

const CAREGIVER_RATIO = 0.65

function termsOf({ total_amount = 0, travel_fee = 0 }: OrderRecord) {
  const [total, travel] = [cents(total_amount), cents(travel_fee)]
  return {
    order_total: total,
    caregiver_ratio: CAREGIVER_RATIO,
    caregiver_amount: Math.round(total * CAREGIVER_RATIO) + travel,
    travel_fee: travel,
  }
}

/** What the order will earn, in yuan. */
export const estimatedIncome = (order: OrderRecord) => termsOf(order).caregiver_amount / 100

/** Credits a completed order to its caregiver, once. */
export function bookIncome(db: Db, order: OrderRecord, now: number) {
  const { id: order_id, order_no, caregiver_id } = order
  if (caregiver_id === undefined || db(settlements).find({ order_id })) return
  const created_at = localTime(now)
  db(settlements).insert({ caregiver_id, order_id, order_no, ...termsOf(order), created_at })
}

const sumOf = (booked: Settlement[]) =>
  booked.reduce((sum, { caregiver_amount }) => sum + caregiver_amount, 0)

/** What the caregiver could withdraw, in yuan. */
export const availableOf = (db: Db, accountId: number) =>
  sumOf(db(settlements).list({ caregiver_id: accountId })) / 100

/** In yuan, with that day's reversals. `day` is "YYYY-MM-DD". */
export const incomeOn = (db: Db, accountId: number, day: string) =>
  sumOf(
    db(settlements).list((one) => one.caregiver_id === accountId && one.created_at.startsWith(day)),
  ) / 100
