import { useQuery } from '@tanstack/react-query'
import { ApiError } from '@/core/api/api'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeSearchParams } from '@/core/router/safe-router'
import type { OrderReview } from '@/domain/orders/order-review'
import type { ServiceOrder } from '@/domain/orders/service-order'
import { useRequireAuth } from '@/session/use-require-auth'
import { reviewOfOrder } from '../review/review-requests'
import { idOf, orderById, orderIdByNo } from './order-detail-requests'

/** An order on the screen: what its cards and actions work with. */
export interface ShownOrder {
  order: ServiceOrder
  /** None until the family has written one. */
  review: OrderReview | null
  /** Reads the order and its review again: after whatever the family did about it. */
  reload: () => Promise<void>
}

export type OrderDetail =
  { state: 'closed' | 'loading' | 'missing' } | ({ state: 'shown' } & ShownOrder)

const POLL_MS = 5000
const FINAL = ['completed', 'cancelled', 'refunded']

/**
 * The order that the route names, live: it is read again every few seconds until nothing more
 * happens to it. A lost request changes nothing on the screen; only a refusal takes the order away.
 */
export function useOrderDetail(): OrderDetail {
  const { ready } = useRequireAuth('family')
  const asked = askedOrder(useSafeSearchParams())
  const found = useQuery({
    ...orderIdByNo(asked.orderNo ?? ''),
    enabled: ready && asked.orderNo !== undefined,
    refetchInterval: ({ state }) => (state.data || isRefused(state.error) ? false : POLL_MS),
  })
  const id = asked.id ?? (asked.orderNo === undefined ? undefined : found.data)

  const current = useQuery({
    ...orderById(id ?? 0),
    enabled: ready && id !== undefined,
    refetchInterval: ({ state: { data, error } }) =>
      (data ? FINAL.includes(data.status) : isRefused(error)) ? false : POLL_MS,
  })
  // A review is written on another screen, so this one reads it whenever it comes into focus.
  const review = useScreenQuery({
    ...reviewOfOrder('service', id ?? 0),
    enabled: ready && id !== undefined,
  })

  if (!ready) return { state: 'closed' }
  if (id === undefined) {
    const isLooking = asked.orderNo !== undefined && found.errorUpdateCount === 0
    return { state: isLooking ? 'loading' : 'missing' }
  }
  if (isRefused(current.error)) return { state: 'missing' }
  if (!current.data) return { state: current.errorUpdateCount === 0 ? 'loading' : 'missing' }
  return {
    state: 'shown',
    order: current.data,
    review: review.data ?? null,
    reload: async () => {
      await Promise.all([current.refetch(), review.refetch()])
    },
  }
}

type Params = { id?: unknown; orderNo?: unknown }

/** Digits are an id, all else a number of an order; neither for a link without any. */
export function askedOrder({ id, orderNo }: Params): { id?: number; orderNo?: string } {
  const text = String(id ?? '')
  if (/^\d+$/.test(text)) return { id: idOf(text) }
  return { orderNo: (String(orderNo ?? '') || text).trim() || undefined }
}

const isRefused = (error: Error | null) =>
  error instanceof ApiError && (error.status === 404 || error.status === 403)
