import { queryOptions } from '@tanstack/react-query'
import { path, readList, write } from '@/core/api/request'
import type { MedicalOrder, MedicalOrderStatus } from './work-order-types'

/** The newest work orders, of one status or of all. */
export const medicalOrders = (limit: number, status?: MedicalOrderStatus) =>
  queryOptions({
    queryKey: ['hospital', 'orders', limit, status],
    queryFn: () =>
      readList<MedicalOrder>('/api/v1/hospital/medical/orders', {
        at: 'list',
        query: { limit, status },
      }),
  })

const REJECT_REASON = '现场评估复核不适合，终止工单'

export const moveMedicalOrder = (id: number, status: MedicalOrderStatus) =>
  write(path`/api/v1/hospital/medical/orders/${id}/status`, {
    method: 'PATCH',
    body: { status, ...(status === 'rejected' && { reject_reason: REJECT_REASON }) },
  })
