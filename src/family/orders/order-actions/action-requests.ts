import { queryOptions } from '@tanstack/react-query'
import { path, read, write } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'
import type { CancelRequestBody, RescheduleBody } from '@/domain/orders/order-actions'
import type { ComplaintBody } from '@/domain/orders/order-complaint'
import type { SupportPhoneList } from '@/support/support-phones'

const post = (id: number, action: string, body?: object) =>
  write(path`/api/v1/orders/${id}/${action}`, { body })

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
      const { city, hq } = await read<Partial<SupportPhoneList>>('/api/v1/support/phones', {
        query: { cityId },
      })
      return { city: safeArray(city), hq: safeArray(hq) }
    },
  })
