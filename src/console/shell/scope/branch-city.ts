import { useAuth } from '@/session/auth-context'
import { isCityAccount } from '../roles'
import { useDelegate } from './delegate'

/** The city whose branch the console belongs to; undefined where it speaks for more than one. */
export function useBranchCity() {
  const { profile } = useAuth()
  const { delegateCityName } = useDelegate()
  const own = isCityAccount(profile)
    ? profile?.region?.city || profile?.org?.name || '本市'
    : undefined
  return delegateCityName ?? own
}
