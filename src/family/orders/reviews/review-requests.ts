import { read } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'
import type { OrderStatus } from '@/core/status/order-status'
import { readOrders } from '@/domain/orders/order-answer'
import type { OrderReview } from '@/domain/orders/order-review'
import type { ServiceOrder } from '@/domain/orders/service-order'

/** An order that is done. `final_amount` is what was paid in the end, where that differs. */
export type CompletedOrder = ServiceOrder & { final_amount?: number }

const COMPLETED: OrderStatus = 'completed'

export const completedOrders = {
  queryKey: ['orders', COMPLETED],
  queryFn: () => readOrders<CompletedOrder>({ status: COMPLETED }),
}

/**
 * The ids of the orders that the family has said something about, also where the platform has
 * hidden it.
 */
export const reviewedOrderIds = {
  queryKey: ['reviewed-order-ids'],
  queryFn: async () => {
    const { list, hiddenOrderIds } = await read<{ list?: unknown; hiddenOrderIds?: unknown }>(
      '/api/v1/reviews/my',
      { query: { type: 'service' } },
    )
    const reviewed = safeArray<OrderReview>(list).map(({ order_id }) => order_id)
    return [...reviewed, ...safeArray(hiddenOrderIds)].map(Number)
  },
}
