import { Alert } from '@/core/dialogs/dialog-bus'
import { useSafeRouter } from '@/core/router/safe-router'
import { useAuth } from '@/session/auth-context'

/** Anybody may look at the pools; the login is asked for when something is to be done. */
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
