import { useQuery } from '@tanstack/react-query'
import { safeObject } from '@/core/format/safe'
import { inboxSummary } from './inbox-requests'
import { badgesOf } from './inbox-rules'

/** What the menu shows of the inbox. Counters stay silent when they cannot be read. */
export function useInboxBadges(enabled = true) {
  const { data = {}, isLoadingError, isPending, refetch } = useQuery({ ...inboxSummary, enabled })
  const badges = badgesOf(data)
  const counts = Object.values(safeObject(data.counts))
  return {
    badges,
    /** Takes the place of "暂无新消息" for as long as that is not known. */
    unknown: isLoadingError ? '消息加载失败' : isPending ? '消息加载中…' : undefined,
    unread: counts.reduce((sum: number, count) => sum + (Number(count) || 0), 0),
    recent: Array.isArray(data.items) ? data.items.slice(0, 3) : [],
    getBadge: (path: string) => badges[path] ?? 0,
    /** Only the backend knows what is still unread: this asks it again. */
    clearBadge: () => void refetch(),
  }
}
