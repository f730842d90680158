import { read } from '@/core/api/request'
import type { Page, PagedSource } from '@/core/query/use-paged-query'
import type { OrderStatus } from '@/core/status/order-status'
import type { CaregiverOrder } from '../../work/caregiver-order'

export type OrderFilter = OrderStatus | 'all'

export const ownOrders = (filter: OrderFilter): PagedSource<CaregiverOrder> => ({
  queryKey: ['caregiver-own-orders', filter],
  load: ({ page, pageSize }) =>
    read<Page<CaregiverOrder>>('/api/v1/caregiver/orders', {
      query: { status: filter === 'all' ? undefined : filter, page, size: pageSize },
    }),
  idOf: ({ id }) => id,
})
