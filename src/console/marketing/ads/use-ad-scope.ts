import { useDelegate, useInspect } from '@/console/shell'
import { useAuth } from '@/session/auth-context'

export type AdScope = ReturnType<typeof useAdScope>

/** Every account but headquarters' administrator works as one of its organisation's city. */
export function useAdScope() {
  const { profile } = useAuth()
  const { delegateCityId } = useDelegate()
  const { isReadonly } = useInspect()
  const isHq = profile?.adminRole === 'hq_admin'
  const ownCity = isHq ? undefined : Number(profile?.org?.id) || undefined
  return { isHq, isReadonly, cityId: delegateCityId ?? ownCity, ownName: profile?.org?.name }
}
