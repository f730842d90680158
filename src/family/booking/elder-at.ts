import type { ElderRecord } from '@/domain/elders/elder-record'
import type { ServiceAddress } from '@/domain/elders/service-address'

/**
 * The elder whom a visit to an address is most likely for: its contact, else the first that there is.
 * A caregiver at the mother's door would read the father's allergies.
 */
export const elderAt = (elders: readonly ElderRecord[], address: ServiceAddress | undefined) =>
  elders.find(({ name }) => name === address?.contact_name) ?? elders[0]
