import { useEffect, useRef } from 'react'
import type { AppRole } from '@/core/logins/saved-logins'
import { useSafeRouter } from '@/core/router/safe-router'
import { reportAuthLocation } from '@/device/location/location-api'
import { useAuth } from '@/session/auth-context'
import { assertLogin } from './login-answer'
import { LOGIN_CONFIG } from './login-config'

/** The steps that every login of this role ends with. */
export function useSessionStart(role: AppRole) {
  const { login } = useAuth()
  const router = useSafeRouter()
  const isOpen = useRef(false)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])

  /** Takes over and saves what the backend has answered; fails with `failure` when it is no login. */
  async function begin(answer: unknown, failure: string) {
    assertLogin(answer, failure)
    const { token, profile, isNewUser } = answer
    await login(token, role, profile ?? {})
    void reportAuthLocation(isNewUser || profile?.isNewUser ? 'register' : 'login')
  }

  function goHome() {
    // Whoever went back meanwhile may have begun something else.
    if (!isOpen.current) return
    const { homePath } = LOGIN_CONFIG[role]
    try {
      // Back to the home that lies below: a second one above would keep the login page open.
      router.dismissTo(homePath)
    } catch {
      router.replace(homePath)
    }
  }

  return { begin, goHome }
}
