/** How a status shows: a pill in `bg` with `text` in `color`. */
export type StatusEntry = { text: string; color: string; bg: string }

/** Service orders. The filters of order lists keep this order. */
export const ORDER_STATUS = {
  pending_payment: { text: '待支付', color: '#B45309', bg: '#FEF3C7' },
  paid: { text: '已支付', color: '#0369A1', bg: '#E0F2FE' },
  pending_dispatch: { text: '待接单', color: '#1D4ED8', bg: '#DBEAFE' },
  pending_visit: { text: '待上门', color: '#0E7490', bg: '#CFFAFE' },
  pending_service: { text: '待服务', color: '#7C3AED', bg: '#F3E8FF' },
  in_service: { text: '服务中', color: '#2E7D5F', bg: '#D1FAE5' },
  completed: { text: '已完成', color: '#374151', bg: '#E5E7EB' },
  cancelled: { text: '已取消', color: '#6B7280', bg: '#F3F4F6' },
  refunding: { text: '退款中', color: '#C2410C', bg: '#FFEDD5' },
  refunded: { text: '已退款', color: '#BE185D', bg: '#FCE7F3' },
} as const satisfies Record<string, StatusEntry>

export type OrderStatus = keyof typeof ORDER_STATUS

export const ORDER_STATUS_FILTERS: { key: OrderStatus | 'all'; label: string }[] = [
  { key: 'all', label: '全部' },
  ...(Object.keys(ORDER_STATUS) as OrderStatus[]).map((key) => ({
    key,
    label: ORDER_STATUS[key].text,
  })),
]

/** Sign-ups for community activities. */
export const ACTIVITY_ORDER_STATUS = {
  ...ORDER_STATUS,
  in_service: { ...ORDER_STATUS.in_service, text: '活动进行中' },
  completed: { ...ORDER_STATUS.completed, text: '活动结束' },
  booked: ORDER_STATUS.pending_dispatch,
} as const satisfies Record<string, StatusEntry>

/** @public */
export const MALL_STATUS = {
  pending_payment: { text: '待支付', color: '#B45309', bg: '#FEF3C7' },
  pending_shipment: { text: '待发货', color: '#1D4ED8', bg: '#DBEAFE' },
  shipped: { text: '待收货', color: '#0E7490', bg: '#CFFAFE' },
  completed: { text: '已完成', color: '#374151', bg: '#E5E7EB' },
  cancelled: { text: '已取消', color: '#6B7280', bg: '#F3F4F6' },
  refunding: { text: '退款审核中', color: '#B45309', bg: '#FEF3C7' },
  refunded: { text: '已退款', color: '#6B7280', bg: '#F3F4F6' },
} as const satisfies Record<string, StatusEntry>

/** Where a caregiver's onboarding review stands. @public */
export const CG_STATUS = {
  none: { text: '资料未完善', color: '#6B7280', bg: '#F3F4F6' },
  draft: { text: '未提交', color: '#6B7280', bg: '#F3F4F6' },
  pending: { text: '待审核', color: '#B45309', bg: '#FEF3C7' },
  pending_open: { text: '待审核', color: '#B45309', bg: '#FEF3C7' },
  pending_review: { text: '待审核', color: '#B45309', bg: '#FEF3C7' },
  approved: { text: '已上岗', color: '#2E7D5F', bg: '#D1FAE5' },
  rejected: { text: '已驳回', color: '#DC2626', bg: '#FEE2E2' },
} as const satisfies Record<string, StatusEntry>

type OrderLike = { status: string; session_id?: number | string | null }

/** Nothing for a code that no table knows: callers then show the code itself. */
export function getOrderStatusInfo(order: OrderLike): StatusEntry | undefined {
  // An order with a session is a sign-up for an activity.
  const table: Record<string, StatusEntry> = order.session_id ? ACTIVITY_ORDER_STATUS : ORDER_STATUS
  return Object.hasOwn(table, order.status) ? table[order.status] : undefined
}
