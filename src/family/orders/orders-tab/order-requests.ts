import { type InfiniteData, keepPreviousData, queryOptions } from '@tanstack/react-query'
import { api } from '@/core/api/api'
import { safeArray, safeCall, safeNumber } from '@/core/format/safe'
import { queryClient } from '@/core/query/query-client'
import type { Page, PagedSource } from '@/core/query/use-paged-query'
import type { ORDER_STATUS_FILTERS } from '@/core/status/status'
import type { PeriodicOrder, ServiceOrder } from '@/domain/orders/service-order'
import type { SupportTicket } from '@/support/support-ticket'
import { reviewedOrderIds } from '../reviews/review-requests'

export type OrderFilter = (typeof ORDER_STATUS_FILTERS)[number]['key']

const keyOf = (filter: OrderFilter) => ['orders', 'list', filter]

/** A list that cannot be read counts as empty; a further page of it can be asked for again. */
export const ordersOf = (filter: OrderFilter): PagedSource<ServiceOrder> => ({
  queryKey: keyOf(filter),
  idOf: ({ id }) => id,
  async load({ page, pageSize }) {
    const path = `/api/v1/orders?status=${filter}&page=${page}&pageSize=${pageSize}`
    const answer = await safeCall(() => api<Partial<Page<ServiceOrder>> | null>(path), {})
    const list = safeArray(answer.list)
    if (page === 1) return { list, total: safeNumber(answer.total, list.length) }
    if (list.length === 0) throw new Error('There is no further page')
    return { list, total: safeNumber(answer.total, lastTotal(filter)) }
  },
})

const lastTotal = (filter: OrderFilter) =>
  queryClient.getQueryData<InfiniteData<Page<ServiceOrder>>>(keyOf(filter))?.pages.at(-1)?.total

/** What stands beside the orders: services of a period, and which orders have their review. */
export const besideOrders = (filter: OrderFilter) =>
  queryOptions({
    // Read again with every list, though it is the same for all of them.
    queryKey: ['orders', 'beside', filter],
    placeholderData: keepPreviousData,
    async queryFn() {
      const periodic = await safeCall(
        () => api<{ list?: PeriodicOrder[] } | null>('/api/v1/orders/periodic'),
        {},
      )
      const reviewed = await safeCall(reviewedOrderIds.queryFn)
      return { periodic: safeArray(periodic.list), reviewed }
    },
  })

export const consultTickets = {
  queryKey: ['orders', 'consult-tickets'],
  async queryFn() {
    const answer = await safeCall(
      () => api<{ tickets?: SupportTicket[] } | null>('/api/v1/support/tickets'),
      {},
    )
    return safeArray(answer.tickets).filter(({ category }) => category === 'consult')
  },
}
