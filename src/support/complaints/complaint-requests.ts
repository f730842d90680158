import { queryOptions } from '@tanstack/react-query'
import { readList } from '@/core/api/request'
import type { OrderComplaint } from '@/domain/orders/order-complaint'

export const familyComplaints = queryOptions({
  queryKey: ['family-complaints'],
  queryFn: () => readList<OrderComplaint>('/api/v1/family/complaints', { at: 'complaints' }),
})
