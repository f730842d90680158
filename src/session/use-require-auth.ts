import { useIsFocused, useNavigation, useNavigationContainerRef } from 'expo-router'
import { useEffect, useEffectEvent, useRef } from 'react'
import type { Role } from '@/core/logins/saved-logins'
import { addressOfFront } from '@/core/router/front-page'
import { type Path, useSafeRouter } from '@/core/router/safe-router'
import { useAuth } from './auth-context'

/** How long a screen waits for its login after a visit to another role's screen, in ms. */
const RETURN_WAIT = 500

/** Keeps a screen to one role: it shows its content only when `ready`. */
export function useRequireAuth(requireRole: Role, loginPage: Path = '/family-login') {
  const { token, role, isLoading } = useAuth()
  const router = useSafeRouter()
  const navigation = useNavigation()
  const root = useNavigationContainerRef()
  // One logout concerns every protected screen of the stack: only the visible one leads away.
  const isFocused = useIsFocused()
  const ready = !isLoading && !!token && role === requireRole
  const mustLeave = isFocused && !isLoading && !ready

  const wasReady = useRef(false)
  useEffect(() => {
    if (ready) wasReady.current = true
  }, [ready])

  const leave = useEffectEvent(() => {
    // An expired login is on its way to the login page already, with its notice.
    if (!navigation.isFocused()) return
    console.log(
      `[AUTH-GUARD] redirect -> ${loginPage} | token=${!!token} currentRole=${role} requireRole=${requireRole}`,
    )
    // A guest comes back here after the login; who has logged out has finished.
    router.replace(loginPage, { next: wasReady.current ? undefined : addressOfFront(root) })
  })
  const patience = useEffectEvent(() => (token && wasReady.current ? RETURN_WAIT : 0))
  useEffect(() => {
    if (!mustLeave) return
    const timer = setTimeout(() => leave(), patience())
    return () => clearTimeout(timer)
  }, [mustLeave])

  return { ready }
}
