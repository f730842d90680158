import { usePathname, useRootNavigationState } from 'expo-router'
import { useEffect } from 'react'
import { isAdminRoute } from '@/console/shell/console-routes'
import { useSafeRouter } from '@/core/router/safe-router'

/** Leads every path but the consoles' own to "/admin", from where each account gets to its home. */
export function AdminHostGuard() {
  const path = usePathname()
  const router = useSafeRouter()
  const ready = Boolean(useRootNavigationState()?.key)

  useEffect(() => {
    if (ready && !isAdminRoute(path)) router.replace('/admin')
  }, [path, ready, router])

  return null
}
