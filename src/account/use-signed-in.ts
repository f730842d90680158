import type { AppRole } from '@/core/logins/saved-logins'
import { useAuth } from '@/session/auth-context'

export function useSignedIn(as: AppRole) {
  const { token, role, isLoading } = useAuth()
  return !isLoading && Boolean(token) && role === as
}
