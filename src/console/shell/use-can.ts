import { useAuth } from '@/session/auth-context'
import { canAny, isAdministrator, type PermissionCode } from './roles'

/** Whether the account holds any of these codes. `useInspect` tells whether it may write just now. */
export function useCan(...codes: PermissionCode[]) {
  const { profile } = useAuth()
  return isAdministrator(profile) || canAny(profile, codes)
}
