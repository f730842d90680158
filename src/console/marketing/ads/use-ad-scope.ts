import { useInspect, useMay, usePageCity } from '@/console/shell'
import { AD_KEEPERS, AD_REVIEWERS, AD_WRITERS } from '@/console/shell/rights'
import { useAuth } from '@/session/auth-context'

export type AdScope = ReturnType<typeof useAdScope>

/** Every account that does not keep headquarters' ads works as one of its organisation's city. */
export function useAdScope() {
  const { profile } = useAuth()
  const city = usePageCity()
  const { isReadonly } = useInspect()
  const may = useMay()
  const isHq = may(AD_KEEPERS)
  const ownCity = isHq ? undefined : Number(profile?.org?.id) || undefined
  return {
    isHq,
    mayReview: may(AD_REVIEWERS),
    isReadonly: isReadonly || !may(AD_WRITERS),
    /** Whether national ads are edited as they are. A city gets a copy of its own. */
    keepsNational: isHq && !city,
    cityId: city?.id ?? ownCity,
    ownName: profile?.org?.name,
  }
}
