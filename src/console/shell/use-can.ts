import { useAuth } from '@/session/auth-context'
import type { Rights } from './rights'
import {
  type AdminProfile,
  canAny,
  isAdministrator,
  isCityAccount,
  isHqAccount,
  isSuperAdmin,
  type PermissionCode,
} from './roles'
import { useDelegate } from './scope/delegate'

/** Whether the account holds any of these codes. `useInspect` tells whether it may write just now. */
export function useCan(...codes: PermissionCode[]) {
  const { profile } = useAuth()
  return isAdministrator(profile) || canAny(profile, codes)
}

/**
 * Whether the backend's guard admits the account to what is declared so. `useInspect` tells whether
 * it may write just now.
 */
export function useMay() {
  const { profile } = useAuth()
  const { isDelegate } = useDelegate()
  return (rights: Rights) => isAdmitted(profile, rights, isDelegate)
}

export function isAdmitted(profile: AdminProfile | null, rights: Rights, hasEntered = false) {
  const { codes, roles, hqOnly, hqStaff, notForCity, masterOnly } = rights
  const isHq = isSuperAdmin(profile) || (isHqAccount(profile) && !isCityAccount(profile))
  const isAdmin = isAdministrator(profile)
  const hasRole = (role: string) =>
    role === 'super_admin' ? isSuperAdmin(profile) : role === profile?.adminRole
  const holds = (code: string) => profile?.permissionCodes?.[code] === true
  return (
    !(hqOnly && !isHq) &&
    !(notForCity && hasEntered) &&
    !(masterOnly && profile?.accountType !== 'region_master') &&
    !(roles && !roles.some(hasRole)) &&
    !(hqStaff && isHq && !isAdmin && !hqStaff.some(holds)) &&
    (isAdmin || codes.length === 0 || codes.some(holds))
  )
}
