import { useAuth } from '@/session/auth-context'

/** For the screens that stay empty without a caregiver's login instead of leading to it. */
export function useIsCaregiver() {
  const { token, role, isLoading } = useAuth()
  return !isLoading && Boolean(token) && role === 'caregiver'
}
