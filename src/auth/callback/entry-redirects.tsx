import { Redirect } from 'expo-router'
import { useEffect } from 'react'
import { View } from 'react-native'
import { readAuthByRole } from '@/core/logins/saved-logins'
import { useSafeRouter } from '@/core/router/safe-router'
import { Screen } from '@/core/ui/screen'
import { Spinner } from '@/core/ui/spinner'
import { useAuth } from '@/session/auth-context'

export const CaregiverAppEntry = () => <Redirect href="/hall" />

/** Leads to the family home, or to its login. */
export function FamilyHomeDeepLink() {
  const { token, role, isLoading } = useAuth()
  const router = useSafeRouter()

  useEffect(() => {
    if (isLoading) return
    if (token && (role === 'family' || !role)) return router.replace('/')
    let isCurrent = true
    // Coming from a console, the session may not have taken up the saved family login yet.
    readAuthByRole('family').then((saved) => {
      if (isCurrent && !saved?.token) router.replace('/family-login')
    })
    return () => {
      isCurrent = false
    }
  }, [token, role, isLoading, router])

  return (
    <Screen>
      <View role="status" aria-label="加载中..." className="flex-1 items-center justify-center">
        <Spinner size={28} />
      </View>
    </Screen>
  )
}
