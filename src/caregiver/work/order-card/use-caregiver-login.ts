import { Alert } from '@/core/dialogs/dialog-bus'
import { useSafeRouter } from '@/core/router/safe-router'
import { useAuth } from '@/session/auth-context'

/** Asks for a caregiver's login when something is to be done: anybody may look at the pools. */
export function useCaregiverLogin() {
  const router = useSafeRouter()
  const { token, role, isLoading } = useAuth()
  return {
    isLoaded: !isLoading,
    isCaregiver: Boolean(token) && role === 'caregiver',
    offerLogin: (title: string, text: string) =>
      Alert.alert(title, text, [
        { text: '取消', style: 'cancel' },
        { text: '去登录', onPress: () => router.push('/caregiver-login') },
      ]),
  }
}
