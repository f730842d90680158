import dayjs from 'dayjs'
import {
  availableTimeSlotsForDate,
  RESCHEDULE_MIN_AHEAD_HOURS,
  TIME_SLOTS,
} from '@/core/status/time-slots'
import type { CancelReason, RescheduleBody } from '@/domain/orders/order-actions'
import type { ComplaintType } from '@/domain/orders/order-complaint'
import type { ServiceOrder } from '@/domain/orders/service-order'

export const CANCEL_REASONS: { key: CancelReason; label: string }[] = [
  { key: 'casual', label: '临时有事' },
  { key: 'elder_ill', label: '老人身体不适' },
  { key: 'mismatch', label: '服务与需求不符' },
  { key: 'caregiver_mismatch', label: '护理员与预期不符' },
  { key: 'other', label: '其他' },
]

export const COMPLAINT_TYPES: { key: ComplaintType; label: string }[] = [
  { key: 'service_attitude', label: '服务态度' },
  { key: 'service_quality', label: '服务质量' },
  { key: 'late_early', label: '迟到早退' },
  { key: 'personal_safety', label: '人身安全' },
  { key: 'property_damage', label: '物品损坏' },
  { key: 'other', label: '其他' },
]

/** Paid for and not begun: the platform decides on the cancellation. */
export const needsApproval = ({ status }: ServiceOrder) =>
  ['pending_dispatch', 'pending_visit', 'pending_service'].includes(status)

export function freeCancelText({ status, order_type }: ServiceOrder): string {
  if (status !== 'booked') return '确认取消该订单？'
  return order_type === 'activity'
    ? '取消报名将全额原路退款并释放名额，确认取消？'
    : '支付后取消将全额原路退款，确认取消？'
}

/** What is wrong with a form, if anything. */
export function cancelProblem(reason: CancelReason | null, remark: string): string | undefined {
  if (!reason) return '请选择取消原因'
  if (remark.trim().length < 10) return '请填写补充说明（至少 10 个字）'
  return undefined
}

export function complaintProblem(type: ComplaintType | null, content: string): string | undefined {
  if (!type) return '请选择投诉类型'
  const length = countOf(content.trim())
  return length < 10 || length > 500 ? '问题描述需 10-500 字' : undefined
}

/** Characters as people count them: an emoji is one. */
export const countOf = (text: string) => [...text].length

export type Visit = Required<
  Pick<RescheduleBody, 'scheduledDate' | 'scheduledTime' | 'elderCondition' | 'tools'>
>

/** What an order's visit is now. An hour that nobody can book any more is left out. */
export function visitOf(order: ServiceOrder): Visit {
  const time = order.scheduled_time?.slice(0, 5) ?? ''
  return {
    scheduledDate: order.scheduled_date ?? '',
    scheduledTime: TIME_SLOTS.some((slot) => slot === time) ? time : '',
    elderCondition: order.elder_condition ?? '',
    tools: (order.tools_snapshot ?? []).map(({ name, selfProvided }) => ({
      name: String(name),
      selfProvided: Boolean(selfProvided),
    })),
  }
}

export const isSlotOf = (date: string, time: string) =>
  availableTimeSlotsForDate(date).some((slot) => slot === time)

export const isTooSoon = ({ scheduledDate, scheduledTime }: Visit) => {
  const start = dayjs(`${scheduledDate}T${scheduledTime}:00`)
  return !start.isValid() || start.isBefore(dayjs().add(RESCHEDULE_MIN_AHEAD_HOURS, 'hour'))
}

/** Without a note the old one stays. */
export function rescheduleBody({ elderCondition, tools, ...time }: Visit): RescheduleBody {
  return {
    ...time,
    ...(elderCondition.trim() && { elderCondition: elderCondition.trim() }),
    ...(tools.length > 0 && { tools }),
  }
}
