import { getApiNamespace } from '@/core/api/api'
import { type Path, useLinkTo } from '@/core/router/safe-router'
import { useAuth } from '@/session/auth-context'
import { consolePath } from './console-path'
import { canAccessAdminRoute, canAccessBranchRoute } from './route-access'

/** Whether the account may open a page of "/admin" in the console that is open. */
export function useOpens() {
  const { profile } = useAuth()
  const opens = getApiNamespace() === 'branch' ? canAccessBranchRoute : canAccessAdminRoute
  return (path: Path) => opens(profile, consolePath(path))
}

/**
 * Links to pages of "/admin" in the console that is open. There is none to a page that the account
 * may not open: its name is a plain text.
 */
export function usePageLink() {
  const opens = useOpens()
  const linkTo = useLinkTo()
  return (path: Path, params?: Parameters<typeof linkTo>[1]) =>
    opens(path) ? linkTo(consolePath(path), params) : undefined
}
