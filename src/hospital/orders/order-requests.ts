import { queryOptions } from '@tanstack/react-query'
import { path, readList, write } from '@/core/api/request'
import type { MedicalOrder, MedicalOrderStatus } from './work-order-types'

export const medicalOrders = (limit: number) =>
  queryOptions({
    queryKey: ['hospital', 'orders', limit],
    queryFn: () =>
      readList<MedicalOrder>('/api/v1/hospital/medical/orders', { at: 'list', query: { limit } }),
  })

const REJECT_REASON = '现场评估复核不适合，终止工单'

export const moveMedicalOrder = (id: number, status: MedicalOrderStatus) =>
  write(path`/api/v1/hospital/medical/orders/${id}/status`, {
    method: 'PATCH',
    body: { status, ...(status === 'rejected' && { reject_reason: REJECT_REASON }) },
  })
