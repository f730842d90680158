import { queryOptions } from '@tanstack/react-query'
import { api } from '@/core/api/api'
import type { CancelRequestBody, RescheduleBody } from '@/domain/orders/order-actions'
import type { ComplaintBody } from '@/domain/orders/order-complaint'
import type { SupportPhoneList } from '@/support/support-phones'

const post = (id: number, action: string, body?: object) =>
  api(`/api/v1/orders/${id}/${action}`, { method: 'POST', body })

export const cancelOrder = (id: number, reason: string) =>
  post(id, 'cancel', reason.trim() ? { reason: reason.trim() } : {})

export const askToCancel = (id: number, body: CancelRequestBody) => post(id, 'cancel-request', body)

export const askForRefund = (id: number, reason: string) => post(id, 'refund-request', { reason })

export const refundUndone = (id: number) => post(id, 'refund-confirm')

export const complain = (id: number, body: ComplaintBody) => post(id, 'complaint', body)

export const reschedule = (id: number, body: RescheduleBody) => post(id, 'reschedule', body)

export const supportPhones = (cityId?: number) =>
  queryOptions({
    queryKey: ['support-phones', cityId],
    queryFn: async (): Promise<SupportPhoneList> => {
      const query = cityId ? `?cityId=${Number(cityId)}` : ''
      const answer = await api<Partial<SupportPhoneList> | null>(`/api/v1/support/phones${query}`)
      const listOf = (part?: SupportPhoneList['hq']) => (Array.isArray(part) ? part : [])
      return { city: listOf(answer?.city), hq: listOf(answer?.hq) }
    },
  })
