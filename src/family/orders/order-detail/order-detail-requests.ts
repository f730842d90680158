import { queryOptions } from '@tanstack/react-query'
import { ApiError, api } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import type { ServiceOrder } from '@/domain/orders/service-order'

/** Ids are whole numbers from 1 on: nothing else may become a piece of a path. */
export function idOf(value: unknown): number | undefined {
  const id = Number(value)
  return Number.isSafeInteger(id) && id > 0 ? id : undefined
}

export const orderIdByNo = (orderNo: string) =>
  queryOptions({
    queryKey: ['order-id', orderNo],
    queryFn: async () => {
      const path = `/api/v1/orders/by-no/${encodeURIComponent(orderNo)}`
      const id = idOf((await api<{ id?: unknown } | null>(path))?.id)
      if (id === undefined) throw new ApiError(404, null)
      return id
    },
    staleTime: Number.POSITIVE_INFINITY,
  })

export const orderById = (id: number) =>
  queryOptions({
    queryKey: ['order', id],
    queryFn: async () => {
      const order = await api<ServiceOrder | null>(`/api/v1/orders/${id}`)
      // A page of the network's own, say of a hotel's login, must not replace the order.
      if (!order || idOf(order.id) === undefined) throw new Error('The answer is no order')
      return tidied(order)
    },
  })

/** What an order lacks may come as null, and a membership has a record in place of its items. */
function tidied(order: ServiceOrder): ServiceOrder {
  const given = Object.entries(order).filter(([, value]) => value !== null)
  return {
    ...(Object.fromEntries(given) as typeof order),
    items_snapshot: safeArray(order.items_snapshot),
  }
}
