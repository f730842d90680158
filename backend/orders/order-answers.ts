import type { PeriodicOrder, ServiceOrder } from '@/family/orders/service-order'
import type { OrderRecord } from './order-record'

/** An order as its family reads it. */
export function orderDetail({
  accountId: _account,
  request: _request,
  elder_ids: _elders,
  ...order
}: OrderRecord): ServiceOrder {
  return order
}

/** An order in a list of them. */
export const orderEntry = (order: OrderRecord): ServiceOrder => ({
  id: order.id,
  order_no: order.order_no,
  order_type: order.order_type,
  order_mode: order.order_mode,
  status: order.status,
  biz_block: order.biz_block,
  created_at: order.created_at,
  items_snapshot: order.items_snapshot,
  scheduled_date: order.scheduled_date,
  scheduled_time: order.scheduled_time,
  total_amount: order.total_amount,
  prepaid_amount: order.prepaid_amount,
  was_rejected: order.was_rejected,
  package_times_total: order.package_times_total,
  participant_count: order.participant_count,
  elder_name: order.elder?.name,
  caregiver_name: order.caregiver?.name,
  caregiver_rating: order.caregiver?.rating,
  cancel_request_status: order.cancel_request?.status,
  cancel_request_reject_reason: order.cancel_request?.reject_reason,
  session_id: order.session_id,
  session_title: order.session?.title,
  session_location: order.session?.location,
})

const UNPAID_OR_OVER = ['pending_payment', 'cancelled', 'refunding', 'refunded']

/** Bought visits that come week by week. */
export const isPeriodic = ({ status, package_times_total = 1 }: OrderRecord) =>
  package_times_total > 1 && !UNPAID_OR_OVER.includes(status)

/** `today` is "YYYY-MM-DD". */
export function periodicEntry(order: OrderRecord, today: string): PeriodicOrder {
  const { scheduled_date: start = today, package_times_total: total = 1 } = order
  const end = weeksAfter(start, total - 1)
  return {
    ...orderEntry(order),
    period_item_name: order.package_name ?? order.items_snapshot[0]?.name ?? '',
    period_start: start,
    period_end: end,
    period_total: total,
    period_used: order.visits_done ?? 0,
    period_status: today > end ? 'expired' : today < start ? 'upcoming' : 'active',
  }
}

const weeksAfter = (date: string, weeks: number) =>
  new Date(Date.parse(date) + weeks * 7 * 86_400_000).toISOString().slice(0, 10)
