import { queryOptions, useQuery } from '@tanstack/react-query'
import type { AppRole } from '@/core/logins/saved-logins'
import { useAuth } from '@/session/auth-context'
import type { FamilyNotice } from './family-notice'
import { readNotices, unreadKey } from './notice-requests'

const POLL_MS = 20_000

const unreadNotices = (role: AppRole) =>
  queryOptions({
    queryKey: unreadKey(role),
    queryFn: async () =>
      (await readNotices<FamilyNotice>(role)).filter(({ read }) => read === false),
  })

/** What the account has been told and has not opened yet, the newest first. */
export function useUnreadNotices(role: AppRole): FamilyNotice[] {
  const { token, role: current, isLoading } = useAuth()
  const enabled = !isLoading && Boolean(token) && current === role
  const { data } = useQuery({ ...unreadNotices(role), enabled, refetchInterval: POLL_MS })
  return (enabled && data) || []
}
