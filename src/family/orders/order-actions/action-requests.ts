import { create, path, write } from '@/core/api/request'
import type { CancelRequestBody, RescheduleBody } from '@/domain/orders/order-actions'
import type { ComplaintBody } from '@/domain/orders/order-complaint'

const post = (id: number, action: string, body?: object) =>
  write(path`/api/v1/orders/${id}/${action}`, { body })

export const cancelOrder = (id: number, reason: string) =>
  post(id, 'cancel', reason.trim() ? { reason: reason.trim() } : {})

export const askToCancel = (id: number, body: CancelRequestBody) => post(id, 'cancel-request', body)

export const askForRefund = (id: number, reason: string) => post(id, 'refund-request', { reason })

export const refundUndone = (id: number) => post(id, 'refund-confirm')

export const waiveUndone = (id: number) => post(id, 'refund-waive')

export const complain = (id: number, body: ComplaintBody) =>
  create(path`/api/v1/orders/${id}/complaint`, { body })

export const reschedule = (id: number, body: RescheduleBody, version?: string) =>
  write(path`/api/v1/orders/${id}/reschedule`, { body, version })
