import { useAuth } from '@/session/auth-context'

/**
 * Whether a caregiver is logged in, for the screens that stay empty without that instead of leading
 * to the login.
 */
export function useIsCaregiver() {
  const { token, role, isLoading } = useAuth()
  return !isLoading && Boolean(token) && role === 'caregiver'
}
