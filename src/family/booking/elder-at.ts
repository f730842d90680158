import type { ElderRecord } from '@/domain/elders/elder-record'
import type { ServiceAddress } from '@/domain/elders/service-address'

/**
 * The elder whom a visit to an address is for, if only one can be meant: who lives there, or who has no
 * known home yet. A caregiver at the mother's door would read the father's allergies.
 */
export function elderAt(elders: readonly ElderRecord[], address: ServiceAddress | undefined) {
  const here = elders.filter(
    ({ home_ids: homes = [] }) => homes.length === 0 || homes.some((id) => id === address?.id),
  )
  const meant = here.length > 0 ? here : elders
  return meant.length === 1 ? meant[0] : undefined
}
