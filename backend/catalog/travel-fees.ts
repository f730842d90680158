import { own } from '../core/answer'
import { SWITCH } from '../core/config-keys'
import type { Area } from '../core/platform'
import { readSetting, saveSetting } from '../core/settings'
import { collection, type Row } from '../core/store'
import { serviceAddresses } from '../family/addresses'
import { openedCities } from '../location/cities'
import { cityOf } from '../location/geography'

/**
 * What a caregiver's way costs in a city. It only chooses how the caregiver travels: families never
 * pay it.
 */
interface TravelFees extends Row {
  cityId: number
  /** In yuan; null when the city has none. */
  publicTransitFee: number | null
  taxiFee: number | null
}

const travelFeeConfigs = collection<TravelFees>('travel_fee_configs')

export const travelFees: Area = {
  name: 'travel-fees',
  configKeys: { travel_fee_enabled: { default: true, shape: SWITCH } },
  routes(api) {
    api.get('/api/v1/family/travel-fees', 'family', ({ db, caller, query }) => {
      const address = own(
        db(serviceAddresses).get(Number(query.get('addressId'))),
        ({ accountId }) => accountId === caller.id,
      )
      const city = db(openedCities).find({ code: cityOf(address.region_code)?.code })
      const fees = db(travelFeeConfigs).find({ cityId: city?.id })
      return {
        modes: [
          { code: 'public_transit', label: '公交/地铁', fee: fees?.publicTransitFee ?? null },
          { code: 'taxi', label: '网约车/出租车', fee: fees?.taxiFee ?? null },
        ],
      }
    })

    api.get('/api/v1/meta/travel-fee-enabled', 'public', ({ db }) => ({
      travel_fee_enabled: readSetting(db, 'travel_fee_enabled') !== false,
    }))
  },
  seed(db) {
    db(travelFeeConfigs).insert({ cityId: 1, publicTransitFee: 4, taxiFee: 22 })
    db(travelFeeConfigs).insert({ cityId: 2, publicTransitFee: null, taxiFee: 25 })
    saveSetting(db, 'travel_fee_enabled', true)
  },
}
