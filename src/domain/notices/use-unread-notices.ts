import { queryOptions } from '@tanstack/react-query'
import type { AppRole } from '@/core/logins/saved-logins'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useAuth } from '@/session/auth-context'
import type { FamilyNotice } from './family-notice'
import { readUnread, unreadKey } from './notice-requests'

const POLL_MS = 20_000

const unreadNotices = (role: AppRole) =>
  queryOptions({
    queryKey: unreadKey(role),
    queryFn: () => readUnread<FamilyNotice>(role),
  })

/**
 * What the account has been told and has not opened yet, the newest first. Only a page that shows it
 * in front asks, for each answer costs the phone power and the backend a request.
 */
export function useUnreadNotices(role: AppRole): FamilyNotice[] {
  const { token, role: current, isLoading } = useAuth()
  const enabled = !isLoading && Boolean(token) && current === role
  const { data } = useScreenQuery({ ...unreadNotices(role), enabled, refetchInterval: POLL_MS })
  return (enabled && data) || []
}
