import { queryOptions } from '@tanstack/react-query'
import { api } from '@/core/api/api'
import type { CareLog, CareLogSignBody } from '@/domain/orders/care-log'

/** There is none before the caregiver has reported. */
export const careLogOf = (orderId: number) =>
  queryOptions({
    queryKey: ['care-log', orderId],
    queryFn: async () => {
      const log = await api<CareLog | null>(`/api/v1/family/orders/${orderId}/care-log`)
      const isWhole = [log?.items, log?.photos, log?.recordings].every(Array.isArray)
      if (!isWhole) throw new Error('The answer is no care log')
      return log as CareLog
    },
  })

export const signCareLog = (orderId: number, body: CareLogSignBody) =>
  api(`/api/v1/orders/${orderId}/care-log/sign`, { method: 'POST', body })
