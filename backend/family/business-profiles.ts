import type { BusinessProfile, BusinessType } from '@/family/account/profile/business-profile'
import { localTime } from '../core/clock'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'
import { serviceAddresses } from './addresses'

interface ProfileRecord extends Row, Pick<BusinessProfile, 'payload' | 'created_at'> {
  accountId: number
  type: BusinessType
  address_id: number | null
}

const profiles = collection<ProfileRecord>('business_profiles', ['accountId'])

/** What a family tells once for all its orders of housekeeping, maternity care or repairs. */
export const businessProfiles: Area = {
  name: 'business-profiles',
  routes(api) {
    api.get('/api/v1/family/business-profiles', 'family', ({ db, caller, query }) =>
      db(profiles)
        .list({ accountId: caller.id }, ({ type }) => type === query.get('profileType'))
        .map((profile): BusinessProfile => {
          const address = db(serviceAddresses).get(profile.address_id ?? 0)
          return {
            ...pick(profile, ['id', 'address_id', 'payload', 'created_at']),
            ...(address && pick(address, ['province', 'city', 'district', 'detail'])),
          }
        }),
    )
  },
  seedsAfter: ['service-addresses'],
  seed(db, { now }) {
    const address = db(serviceAddresses).get(1)
    if (!address) return
    db(profiles).insert({
      accountId: address.accountId,
      type: 'housekeeping',
      address_id: address.id,
      payload: { houseType: 'apartment', area: 86, hasElevator: 'no', timePreference: 'morning' },
      created_at: localTime(now),
    })
  },
}
