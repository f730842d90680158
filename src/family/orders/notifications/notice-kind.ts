import type { Path } from '@/core/router/route-table'
import type { RecordKind } from '@/core/ui/record-kind'
import type { FamilyNotice } from '@/domain/notices/family-notice'

const ORDER: RecordKind = {
  label: '订单',
  icon: 'clipboard-list',
  tone: 'brand',
}

const KINDS = new Map<string, RecordKind>(
  Object.entries({
    order: ORDER,
    ticket: { label: '工单', icon: 'headset', tone: 'cyan' },
    activity: { label: '活动', icon: 'people-group', tone: 'pink' },
    system: { label: '系统', icon: 'bell', tone: 'muted' },
  } satisfies Record<FamilyNotice['type'], RecordKind>),
)

export const noticeKind = ({ type }: Pick<FamilyNotice, 'type'>) => KINDS.get(type) ?? ORDER

/** Where the matter of a notice stands as it is now. */
export function wayOf(notice: FamilyNotice): [path: Path, params: object] | undefined {
  const { type, chat_id, ticket_id, order_id, mall_order_id, complaint_id, plan_id, elder_id } =
    notice
  if (plan_id !== undefined) return ['/family/care-plan-detail', { id: plan_id }]
  if (order_id !== undefined && chat_id === order_id) return ['/family/order-chat', { id: chat_id }]
  if (order_id !== undefined) return ['/family/order-detail', { id: order_id }]
  if (mall_order_id !== undefined) return ['/family/mall-order-detail', { id: mall_order_id }]
  if (complaint_id !== undefined) return ['/family/complaints', {}]
  if (elder_id !== undefined) return ['/family/assessments', { elderId: elder_id }]
  if (ticket_id !== undefined) return ['/family/support', { ticketId: ticket_id }]
  return type === 'ticket' ? ['/family/support', { list: 1 }] : undefined
}

/** Gives a notice's words. Some senders put a whole record where a text belongs. */
export const noticeText = (value: unknown): string =>
  typeof value === 'string' ? value : value == null ? '' : JSON.stringify(value)
