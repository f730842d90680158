import type { Area } from '../core/platform'
import { placeOf } from '../family/address-place'
import { areaAt, type FamilyAddress, pointOf, serviceAddresses } from '../family/addresses'
import { centreOf } from '../location/cities'
import { distanceMeters } from '../location/geography'
import { correctVisits } from './home-visits'

/**
 * Makes homes of the addresses that were stored when every one had to have a point and each visit kept
 * its text.
 */
export const storedHomes: Area = {
  name: 'stored-homes',
  seed(db) {
    for (const home of db(serviceAddresses).list({}, isMadeUp)) {
      const area = areaAt(db, home.region_code, undefined)
      db(serviceAddresses).update(home.id, { lat: null, lng: null, ...area })
    }
    for (const home of db(serviceAddresses).list()) correctVisits(db, home)
  },
}

/** Whether a point is only the first place of its district, which the text does not name. */
function isMadeUp(home: FamilyAddress) {
  const { region_code: district, detail } = home
  const [point, first] = [pointOf(home), centreOf({ districts: [district] })]
  if (!point || !first || distanceMeters(point, first) > 0) return false
  return placeOf({ district, detail }).point === undefined
}
