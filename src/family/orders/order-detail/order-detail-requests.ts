import { queryOptions } from '@tanstack/react-query'
import { ApiError } from '@/core/api/api'
import { path, read } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'
import { asId } from '@/core/router/params'
import { asOrder } from '@/domain/orders/order-answer'
import type { ServiceOrder } from '@/domain/orders/service-order'

const ORDERS = '/api/v1/orders'

export const orderIdByNo = (orderNo: string) =>
  queryOptions({
    queryKey: ['order-id', orderNo],
    queryFn: async () => {
      const id = asId((await read<{ id?: unknown }>(path`${ORDERS}/by-no/${orderNo}`)).id)
      if (id === undefined) throw new ApiError(404, null)
      return id
    },
    staleTime: Number.POSITIVE_INFINITY,
  })

export const orderById = (id: number) =>
  queryOptions({
    queryKey: ['order', id],
    queryFn: async () => tidied(await read<ServiceOrder>(path`${ORDERS}/${id}`, { needs: 'id' })),
  })

/**
 * Gives an order the shape that it has in lists. Its elder's name may come with the elder alone, and
 * a membership has a record in place of its items.
 */
function tidied(answer: ServiceOrder): ServiceOrder {
  const order = asOrder(answer)
  return {
    elder_name: order.elder?.name,
    ...order,
    items_snapshot: safeArray(order.items_snapshot),
  }
}
