import { fmtDateTime, momentOf, twoDigits } from '@/core/format/format'
import { isWithdrawn } from '@/core/status/order-status'
import { ACTIVITY_ORDER_STATUS, ORDER_STATUS, type StatusEntry } from '@/core/status/status'
import { doubtOf, isLapsed } from '@/domain/orders/order-need'
import type { OrderEvent, ServiceOrder } from '@/domain/orders/service-order'

const ORDER_PROGRESS_STEPS = [
  'pending_payment',
  'pending_dispatch',
  'pending_visit',
  'pending_service',
  'in_service',
  'completed',
]
const ACTIVITY_PROGRESS_STEPS = ['pending_payment', 'pending_dispatch', 'in_service', 'completed']

/** The step that an event of the history marks. */
const ORDER_EVENT_STEP: Record<OrderEvent, string> = {
  created: 'pending_payment',
  paid: 'pending_dispatch',
  dispatched: 'pending_visit',
  accepted: 'pending_visit',
  arrived: 'pending_service',
  service_started: 'in_service',
  activity_started: 'in_service',
  completed: 'completed',
}

export const isActivity = ({ order_type }: ServiceOrder) => order_type === 'activity'
export const isPackage = ({ order_type }: ServiceOrder) => order_type === 'package'

/** What those are called who carry an order out. */
export const staffOf = ({ provider_name }: ServiceOrder) => (provider_name ? '医护人员' : '护理员')

/** Whether the caregiver gave the order back, and another one is being looked for. */
export const isRedispatched = (order: ServiceOrder) =>
  order.status === 'pending_dispatch' && order.was_rejected === true && !isLapsed(order)

const tableOf = (order: ServiceOrder): Record<string, StatusEntry> =>
  isActivity(order) ? ACTIVITY_ORDER_STATUS : ORDER_STATUS

export function statusOf(order: ServiceOrder): StatusEntry {
  const doubt = doubtOf(order)
  if (doubt) return doubt
  if (isRedispatched(order)) return { text: '重新派单中', tone: 'orange' }
  return tableOf(order)[order.status] ?? ORDER_STATUS.pending_payment
}

export interface TimelineStep {
  key: string
  label: string
  isReached: boolean
  /** When the step was reached, as far as the history tells. */
  time?: string
}

export function timelineOf(order: ServiceOrder): TimelineStep[] {
  const steps = isActivity(order) ? ACTIVITY_PROGRESS_STEPS : ORDER_PROGRESS_STEPS
  // A sign-up waits for its activity as a visit waits for its caregiver.
  const current = steps.indexOf(order.status === 'booked' ? 'pending_dispatch' : order.status)
  return steps.map((key, at) => {
    const isReached = at <= current
    const first = order.events?.find((one) => ORDER_EVENT_STEP[one.event] === key)
    // It may have happened again: a visit changes hands, and a wrong arrival is taken back.
    const event = order.events?.findLast((one) => one.event === first?.event)
    return {
      key,
      label: tableOf(order)[key]?.text ?? key,
      isReached,
      time: isReached && event ? fmtDateTime(event.created_at) : undefined,
    }
  })
}

/** Says what the steps cannot show: the order has left them, or the family wants it to. */
export function timelineNotes(order: ServiceOrder): { tone: 'danger' | 'warning'; text: string }[] {
  const { cancel_reason: reason, cancel_request: request } = order
  return [
    isWithdrawn(order) && {
      tone: 'danger' as const,
      text: `旁路状态：${statusOf(order).text}${reason ? `\n原因：${reason}` : ''}`,
    },
    request?.status === 'pending' && {
      tone: 'warning' as const,
      text: '取消申请审核中，平台将在 1-3 个工作日内处理，审核通过后全额原路退款',
    },
    request?.status === 'rejected' && {
      tone: 'danger' as const,
      text: `取消申请已驳回：${request.reject_reason || '原因不详，请联系客服'}`,
    },
  ].filter((note) => note !== false)
}

/** Writes how long it has been: "1:02:03", or "02:03" within the first hour. */
export function elapsedText(from: string, now: number): string {
  const seconds = Math.max(0, Math.floor((now - momentOf(from)) / 1000)) || 0
  const hours = Math.floor(seconds / 3600)
  return `${hours ? `${hours}:` : ''}${twoDigits(Math.floor(seconds / 60) % 60)}:${twoDigits(seconds % 60)}`
}
