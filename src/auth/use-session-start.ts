import type { AppRole } from '@/core/logins/saved-logins'
import { asPath } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { reportAuthLocation } from '@/device/location/location-api'
import { useAuth } from '@/session/auth-context'
import type { LoginAnswer } from './login-answer'
import { LOGIN_CONFIG } from './login-config'

const PARAMS = { next: asPath }

/** The steps that every login of this role ends with. */
export function useSessionStart(role: AppRole) {
  const { login } = useAuth()
  const router = useSafeRouter()
  const { next } = useSafeSearchParams(PARAMS)

  /** Takes over and saves what the backend has answered. */
  async function begin({ token, profile, isNewUser }: LoginAnswer) {
    await login(token, role, profile ?? {})
    void reportAuthLocation(isNewUser || profile?.isNewUser ? 'register' : 'login')
  }

  /**
   * Back to what asked for the login, opened again where a guard took its place; else the home. Call
   * it in `onDone`: whoever went back meanwhile may have begun something else.
   */
  function leaveLogin() {
    if (next) router.replace(next)
    else router.backOr(LOGIN_CONFIG[role].homePath)
  }

  return { begin, leaveLogin }
}
