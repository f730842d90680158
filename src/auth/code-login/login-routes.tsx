import type { AppRole } from '@/core/logins/saved-logins'
import { lazyPage } from '@/core/ui/lazy-part'

// Four routes show it: written here directly, it would be part of every visitor's first load.
const CodeLoginScreen = lazyPage(async () => (await import('../login-screens')).CodeLoginScreen)

const loginOf = (role: AppRole) =>
  function Login() {
    return <CodeLoginScreen role={role} />
  }

export const FamilyLogin = loginOf('family')
export const FamilyQuickLogin = loginOf('family')
export const CaregiverLogin = loginOf('caregiver')
export const CaregiverQuickLogin = loginOf('caregiver')

export const ForgotPassword = lazyPage(
  async () => (await import('../login-screens')).ForgotPasswordScreen,
)
