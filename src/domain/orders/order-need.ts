import type { StatusEntry } from '@/core/status/status'
import type { ServiceOrder } from './service-order'

export const CANCEL_REVIEWED: StatusEntry = { text: '取消审核中', tone: 'warning' }
export const TO_MOVE: StatusEntry = { text: '待改期', tone: 'danger' }
export const TO_SIGN: StatusEntry = { text: '待您签字', tone: 'warning' }

export const isCancelReviewed = ({ cancel_request, cancel_request_status }: ServiceOrder) =>
  (cancel_request?.status ?? cancel_request_status) === 'pending'

/** Whether the visit's hour has passed without anybody who would come. */
export const isLapsed = ({ status, dispatch_progress }: ServiceOrder) =>
  status === 'pending_dispatch' && dispatch_progress?.phase === 'lapsed'
