import { confirmAsync } from '@/core/dialogs/dialog-bus'
import type { AppRole } from '@/core/logins/saved-logins'
import { useSafeRouter } from '@/core/router/safe-router'
import { useAuth } from './auth-context'

export const loginPageOf = (role: AppRole) =>
  role === 'caregiver' ? '/caregiver-login' : '/family-login'

/** Asks a guest to log in before an action, named as in "预约服务". Go on only after a true. */
export function useAuthGate(role: AppRole = 'family') {
  const { token } = useAuth()
  const router = useSafeRouter()

  async function ensureLogin(action: string, reason = '登录后可预约服务、下单、购买、接单') {
    if (token) return true
    const agreed = await confirmAsync(`登录后即可${action}`, reason, '去登录', '再看看')
    if (agreed) router.push(loginPageOf(role))
    return false
  }

  return { ensureLogin, guardTrade: ensureLogin }
}
