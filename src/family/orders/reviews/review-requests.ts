import { api } from '@/core/api/api'
import { safeArray, safeObject } from '@/core/format/safe'
import type { OrderReview } from '@/domain/orders/order-review'
import type { ServiceOrder } from '@/domain/orders/service-order'

/** `final_amount`: what was paid in the end, where that differs. */
export type CompletedOrder = ServiceOrder & { final_amount?: number }

export const completedOrders = {
  queryKey: ['orders', 'completed'],
  queryFn: async () => {
    const answer = await api<unknown>('/api/v1/orders?status=completed')
    return safeArray<CompletedOrder>(Array.isArray(answer) ? answer : safeObject(answer).list)
  },
}

/** The orders that the family has said something about, also where the platform has hidden it. */
export const reviewedOrderIds = {
  queryKey: ['reviewed-order-ids'],
  queryFn: async () => {
    const { list, hiddenOrderIds } = safeObject(
      await api<unknown>('/api/v1/reviews/my?type=service'),
    )
    const reviewed = safeArray<OrderReview>(list).map(({ order_id }) => order_id)
    return [...reviewed, ...safeArray(hiddenOrderIds)].map(Number)
  },
}
