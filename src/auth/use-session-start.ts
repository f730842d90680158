import type { AppRole } from '@/core/logins/saved-logins'
import { useSafeRouter } from '@/core/router/safe-router'
import { reportAuthLocation } from '@/device/location/location-api'
import { useAuth } from '@/session/auth-context'
import type { LoginAnswer } from './login-answer'
import { LOGIN_CONFIG } from './login-config'

/** The steps that every login of this role ends with. */
export function useSessionStart(role: AppRole) {
  const { login } = useAuth()
  const router = useSafeRouter()

  /** Takes over and saves what the backend has answered. */
  async function begin({ token, profile, isNewUser }: LoginAnswer) {
    await login(token, role, profile ?? {})
    void reportAuthLocation(isNewUser || profile?.isNewUser ? 'register' : 'login')
  }

  /**
   * Leads to the home. Call it in `onDone`: whoever went back meanwhile may have begun something
   * else.
   */
  function goHome() {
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
