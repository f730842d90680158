import { readList } from '@/core/api/request'
import type { OrderStatus } from '@/core/status/order-status'
import type { ServiceOrder } from './service-order'

/** How the backend may write an order: a status of its own while caregivers are asked, and seconds. */
type Answered<Order extends ServiceOrder> = Omit<Order, 'status'> & {
  status: OrderStatus | 'pushing'
}

/** Gives an order its usual shape. What it lacks may come as null, at any depth. */
export function asOrder<Order extends ServiceOrder>(answer: Answered<Order> | Order) {
  const order = withoutNulls(answer) as Order
  return {
    ...order,
    status: answer.status === 'pushing' ? 'pending_dispatch' : order.status,
    // A band stays whole: nobody should wait at the door from its first minute.
    ...(order.scheduled_time && {
      scheduled_time: order.scheduled_time.replace(/(:\d\d):\d\d/g, '$1'),
    }),
  }
}

function withoutNulls(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutNulls)
  if (typeof value !== 'object' || value === null) return value
  const given = Object.entries(value).filter(([, one]) => one !== null)
  return Object.fromEntries(given.map(([name, one]) => [name, withoutNulls(one)]))
}

/** Reads the family's own orders that fit. */
export const readOrders = async <Order extends ServiceOrder>(
  query: { active: 1 } | { status: OrderStatus | 'all' },
) => (await readList<Order>('/api/v1/orders', { at: 'list', query })).map(asOrder)
