import { usePathname, useRootNavigationState } from 'expo-router'
import { useEffect } from 'react'
import { consoleHome, isAdminRoute } from '@/console/shell/console-routes'
import { readAuthByRole } from '@/core/logins/saved-logins'
import { useSafeRouter } from '@/core/router/safe-router'
import { useAuth } from '@/session/auth-context'

/** Leads every path but the consoles' own to the account's console home. */
export function AdminHostGuard() {
  const path = usePathname()
  const router = useSafeRouter()
  const { isLoading } = useAuth()
  const ready = Boolean(useRootNavigationState()?.key)

  useEffect(() => {
    if (!ready || isLoading || isAdminRoute(path)) return
    let current = true
    readAuthByRole('admin').then((saved) => {
      if (current) router.replace(saved?.token ? consoleHome(saved.profile) : '/admin')
    })
    return () => {
      current = false
    }
  }, [path, ready, isLoading, router])

  return null
}
