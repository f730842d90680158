import { createHash } from 'node:crypto'
import type { OrderStatus as CareStatus } from '@/core/status/status'
import { Refusal } from '../core/answer'
import type { Account } from '../core/auth'
import type { Fields } from '../core/body'
import { localTime } from '../core/clock'
import type { Db } from '../core/store'
import { type OrderRecord, serviceOrders } from './order-record'

/** "booked" is a paid sign-up for an activity. */
export type OrderStatus = CareStatus | 'booked'

/** What changes the status of an order. No other code does. */
const MOVES = {
  /** Free of charge: by the family, or for want of a payment in time. */
  cancel: { from: ['pending_payment', 'booked'], to: 'cancelled' },
} as const satisfies Record<string, { from: readonly OrderStatus[]; to: OrderStatus }>

/** Refuses a move that the order's present status does not allow. Made twice, it counts once. */
export function moveOrder(db: Db, { id }: Pick<OrderRecord, 'id'>, move: keyof typeof MOVES) {
  const order = db(serviceOrders).get(id)!
  const { from, to } = MOVES[move]
  if (order.status === to) return order
  if (!(from as readonly OrderStatus[]).includes(order.status)) {
    throw new Refusal(409, 'ORDER_STATUS_CHANGED', '订单状态已更新，请刷新后再操作')
  }
  return db(serviceOrders).update(id, { status: to })
}

type NewOrder = Omit<
  OrderRecord,
  'id' | 'accountId' | 'order_no' | 'status' | 'created_at' | 'events' | 'request'
>

interface Asked {
  db: Db
  now: number
  caller: Account
  body: Fields
}

/** Somebody who got no answer asks again, but not after this time. */
const REPEAT_MS = 60_000

/**
 * Places what `describe` makes of a request, to be paid for. The same request of the same family
 * gets the order that it has placed already, for a minute and as long as that is not paid.
 */
export function placeOrder({ db, now, caller, body }: Asked, describe: () => NewOrder) {
  const request = createHash('sha256').update(JSON.stringify(body)).digest('base64url')
  const first = db(serviceOrders).find(
    (order) =>
      order.accountId === caller.id &&
      order.request === request &&
      order.status === 'pending_payment' &&
      now - Date.parse(order.created_at) < REPEAT_MS,
  )
  if (first) return first

  const created_at = localTime(now)
  const { id } = db(serviceOrders).insert({
    ...describe(),
    accountId: caller.id,
    order_no: '',
    status: 'pending_payment',
    created_at,
    events: [{ event: 'created', created_at }],
    request,
  })
  return db(serviceOrders).update(id, { order_no: orderNo(id, created_at) })
}

/** With letters in front: digits alone in an address would be taken for an id. */
const orderNo = (id: number, created_at: string) =>
  `QH${created_at.slice(2, 10).replaceAll('-', '')}${String(id).padStart(4, '0')}`
