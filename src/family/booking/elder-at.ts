import type { ElderRecord } from '@/domain/elders/elder-record'
import type { ServiceAddress } from '@/domain/elders/service-address'

const livesAt = ({ home_ids: homes = [] }: ElderRecord, address: ServiceAddress | undefined) =>
  homes.some((id) => id === address?.id)

/**
 * Whom a visit to an address may be for: who lives there, or has no known home yet. A home where nobody
 * has been cared for may be anyone's, for families move.
 */
function meantAt(elders: readonly ElderRecord[], address: ServiceAddress | undefined) {
  const here = elders.filter((elder) => !elder.home_ids?.length || livesAt(elder, address))
  return here.length > 0 ? here : elders
}

/**
 * The elder whom a visit to an address is for, if only one can be meant. A caregiver at the mother's
 * door would read the father's allergies.
 */
export function elderAt(elders: readonly ElderRecord[], address: ServiceAddress | undefined) {
  const meant = meantAt(elders, address)
  return meant.length === 1 ? meant[0] : undefined
}

/**
 * Whether a visit begins at an address while the family has chosen none: at an elder's own home, unless
 * he may be cared for at the default one. The aunt's caregiver would ring at the parents' door.
 */
export const isHomeOf =
  (elderId: number | undefined, elders: readonly ElderRecord[]) => (address: ServiceAddress) => {
    const elder = elders.find(({ id }) => id === elderId)
    if (!elder || livesAt(elder, address)) return true
    return address.is_default && meantAt(elders, address).includes(elder)
  }
