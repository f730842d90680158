import { lazy, Suspense } from 'react'
import { View } from 'react-native'
import type { AppRole } from '@/core/logins/saved-logins'

// Four routes show it: written here directly, it would be part of every visitor's first load.
const CodeLoginScreen = lazy(async () => {
  const { CodeLoginScreen } = await import('./code-login-screen')
  return { default: CodeLoginScreen }
})

const loginOf = (role: AppRole) =>
  function Login() {
    return (
      <Suspense fallback={<View className="flex-1 bg-[#F0F5F2]" />}>
        <CodeLoginScreen role={role} />
      </Suspense>
    )
  }

export const FamilyLogin = loginOf('family')
export const FamilyQuickLogin = loginOf('family')
export const CaregiverLogin = loginOf('caregiver')
export const CaregiverQuickLogin = loginOf('caregiver')
