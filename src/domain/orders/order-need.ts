import { isVisitAhead } from '@/core/status/order-status'
import { type StatusEntry, TO_REPORT } from '@/core/status/status'
import type { ServiceOrder } from './service-order'

const CANCEL_REVIEWED: StatusEntry = { text: '取消审核中', tone: 'warning' }
export const TO_MOVE: StatusEntry = { text: '待改期', tone: 'danger' }
export const TO_SIGN: StatusEntry = { text: '待您签字', tone: 'warning' }

/**
 * What a family reads wherever it is asked to pay an order that `awaits_transfer`, or it pays twice. It may
 * never have sent anything: paying online stays open.
 */
export const MAYBE_SENT = '如已转账，请等待财务核对，无需重复转账'

export const isCancelReviewed = (order: ServiceOrder) =>
  isVisitAhead(order) && (order.cancel_request?.status ?? order.cancel_request_status) === 'pending'

/** Whether the visit's hour has passed without anybody who would come. */
export const isLapsed = ({ status, dispatch_progress }: ServiceOrder) =>
  status === 'pending_dispatch' && dispatch_progress?.phase === 'lapsed'

/** What stands in place of an order's status where that promises too much: a visit, or a service. */
export function doubtOf(order: ServiceOrder) {
  if (isCancelReviewed(order)) return CANCEL_REVIEWED
  if (order.awaits_report) return TO_REPORT
  return isLapsed(order) ? TO_MOVE : undefined
}
