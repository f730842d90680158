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
    /** The words in place of "暂无新消息", for as long as it is not known whether there are any. */
    unknown: isLoadingError ? '消息加载失败' : isPending ? '消息加载中…' : undefined,
    unread: counts.reduce((sum: number, count) => sum + (Number(count) || 0), 0),
    recent: Array.isArray(data.items) ? data.items.slice(0, 3) : [],
    getBadge: (path: string) => badges[path] ?? 0,
    /** Asks the backend again: it alone knows what is still unread. */
    clearBadge: () => void refetch(),
  }
}
