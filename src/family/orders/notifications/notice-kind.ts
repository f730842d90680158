import type { IconName } from '@/core/ui/icon/glyphs'
import type { FamilyNotice } from '@/domain/notices/family-notice'

interface NoticeKind {
  label: string
  icon: IconName
  color: string
  bg: string
}

const ORDER: NoticeKind = {
  label: '订单',
  icon: 'clipboard-list',
  color: '#2E7D5F',
  bg: '#E8F5EE',
}

const KINDS = new Map<string, NoticeKind>(
  Object.entries({
    order: ORDER,
    ticket: { label: '工单', icon: 'headset', color: '#0E7490', bg: '#E0F2F7' },
    activity: { label: '活动', icon: 'people-group', color: '#C2467B', bg: '#FDE8EF' },
    system: { label: '系统', icon: 'bell', color: '#6B7C74', bg: '#E3EFE9' },
  } satisfies Record<FamilyNotice['type'], NoticeKind>),
)

export const kindOf = ({ type }: Pick<FamilyNotice, 'type'>) => KINDS.get(type) ?? ORDER

/** Some senders put a whole record where a text belongs. */
export const noticeText = (value: unknown): string =>
  typeof value === 'string' ? value : value == null ? '' : JSON.stringify(value)
