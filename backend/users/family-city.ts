import { isGone } from '../auth/deleted-accounts'
import { accounts } from '../core/auth'
import type { Cities } from '../core/scope'
import type { Db } from '../core/store'
import { serviceAddresses } from '../family/addresses'
import { cityIdAt, cityNameOf } from '../location/cities'
import { districtAt } from '../location/geography'
import { type LoginPlace, lastPlaceOf } from '../location/reports'

/** All three are missing for a family that belongs to none: it is headquarters' alone. */
interface FamilyCity {
  city_id?: number
  city?: string
  city_source?: 'address' | 'location' | 'ip'
}

/** The city that a family belongs to: that of its default address, else of its last login. */
export function cityOfFamily(db: Db, accountId: number): FamilyCity {
  const at = (division: string | null | undefined, city_source: FamilyCity['city_source']) => {
    const city_id = cityIdAt(db, division ?? '')
    if (city_id !== undefined) return { city_id, city: cityNameOf(db, city_id), city_source }
  }
  const atHome = at(db(serviceAddresses).find({ accountId })?.region_code, 'address')
  if (atHome) return atHome
  const place = lastPlaceOf(db, accountId)
  return (place && at(divisionOf(place), place.texts.source === 'ip' ? 'ip' : 'location')) ?? {}
}

const divisionOf = ({ lat, lng, texts }: LoginPlace) =>
  texts.adcode || (lat === null || lng === null ? undefined : districtAt({ lat, lng })?.code)

/** The families of the caller's cities and scope, each with its city; the oldest first. */
export const familiesIn = (db: Db, cities: Pick<Cities, 'has'>, now: number) =>
  db(accounts)
    .list({ role: 'family' }, (account) => !isGone(account, now))
    .map((account) => ({ account, ...cityOfFamily(db, account.id) }))
    .filter(({ city_id }) => cities.has(city_id))
