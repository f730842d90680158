import { isDone } from '@/core/status/order-status'
import { grouped } from '../core/lists'
import { cents } from '../core/money'
import type { Cities } from '../core/scope'
import type { Db, Row } from '../core/store'
import { isPurchase, type OrderRecord, serviceOrders } from '../orders/order-record'
import { OF_FINISHED, refunds } from '../payments/refunds'

/** An order as every figure of orders, GMV and fulfilment counts it. */
export interface Trade extends Row {
  /** The stored record: only to be read. */
  order: Readonly<OrderRecord>
  /** "YYYY-MM-DD": an order belongs to the day on which it was paid. */
  day: string
  /** What was paid, less what went back. */
  cents: number
}

const timeOf = ({ events }: Readonly<OrderRecord>, name: string) =>
  events.find(({ event }) => event === name)?.created_at

const completedAt = (order: Readonly<OrderRecord>) =>
  order.status === 'completed' ? (timeOf(order, 'completed') ?? order.created_at) : undefined

/**
 * All orders but the unpaid and the cancelled ones, in one walk and without copies. One whose money
 * went back counts: it was bought.
 */
export function tradesOf(db: Db, city_id: Cities['where'] | number): Trade[] {
  const trades: Trade[] = []
  const back = { whole: new Map<number, number>(), finished: new Map<number, number>() }
  // A difference of price is off the order's total already.
  db(refunds).count(({ order_id, status, type, amount }) => {
    if (!order_id || status !== 'approved' || type === 'difference') return false
    const returned = OF_FINISHED.includes(type) ? back.finished : back.whole
    return !!returned.set(order_id, (returned.get(order_id) ?? 0) + cents(amount))
  })
  db(serviceOrders).count({ city_id }, (order) => {
    const { id, status, total_amount = 0, created_at } = order
    if (status === 'pending_payment' || status === 'cancelled') return false
    // What goes back in full while the order goes on was a payment too many.
    const whole = status === 'refunded' ? (back.whole.get(id) ?? 0) : 0
    const returned = whole + (back.finished.get(id) ?? 0)
    const day = (timeOf(order, 'paid') ?? created_at).slice(0, 10)
    return !!trades.push({ id, order, day, cents: Math.max(0, cents(total_amount) - returned) })
  })
  return db(serviceOrders).listed(trades)
}

/** The orders that were paid on a day, in a month ("YYYY-MM") or in a year. */
export const paidIn = (trades: Trade[], period: string) =>
  trades.filter(({ day }) => day.startsWith(period))

export const completedIn = (trades: Trade[], period: string) =>
  trades.filter(({ order }) => completedAt(order)?.startsWith(period)).length

/**
 * The totals of some orders: `gmv` is in yuan, and of the `orders` some are `done` by now and others
 * `refunded`.
 */
export function totalsOf(trades: Trade[]) {
  const bought = trades.filter(({ order }) => isPurchase(order))
  return {
    orders: bought.length,
    gmv: trades.reduce((sum, trade) => sum + trade.cents, 0) / 100,
    done: bought.filter(({ order }) => isDone(order)).length,
    refunded: bought.filter(({ order }) => order.status === 'refunded').length,
  }
}

/** Orders and GMV of each of these days, or months. */
export function trendOf(trades: Trade[], periods: string[]) {
  const groups = grouped(trades, ({ day }) => day.slice(0, periods[0]?.length))
  return periods.map((day) => {
    const { orders, gmv } = totalsOf(groups.get(day) ?? [])
    return { day, orders, gmv }
  })
}
