import type {
  CitiesStatus,
  CityOpenStatus,
} from '@/console/regions/city-status/city-status-requests'
import { itemsOnSale } from '../catalog/items'
import { accounts } from '../core/auth'
import { ADMINS } from '../core/guard'
import { type Org, orgs } from '../core/orgs'
import type { Area } from '../core/platform'
import { regions } from '../core/regions'
import type { Db } from '../core/store'
import { shortName } from '../location/cities'

/** Each city that has an organisation, and what it lacks to do business. */
export const cityStatus: Area = {
  name: 'city-status',
  routes(api) {
    api.get('/api/v1/admin/cities/status', ADMINS, ({ db, cities }): CitiesStatus => {
      const listed = db(orgs)
        .list({ level: 'city', cityId: cities.where })
        .map((org) => statusOf(db, org))
      const open = listed.filter(({ isOpen }) => isOpen).length
      return {
        summary: { total: listed.length, open, notOpen: listed.length - open },
        cities: listed,
      }
    })
  },
}

function statusOf(db: Db, { id: cityId, name, level }: Org): CityOpenStatus {
  const operating = db(regions).find({ cityId, isEnabled: true })
  const regionExists = !!operating && db(orgs).count({ cityId, level: 'area' }) > 0
  const accountExists =
    !!operating && db(accounts).count({ regionId: operating.id }, (one) => !one.isDisabled) > 0
  const missing = [...(regionExists ? [] : ['region']), ...(accountExists ? [] : ['account'])]
  return {
    cityId,
    cityName: shortName(name),
    level,
    isOpen: missing.length === 0,
    orgExists: true,
    orgStatus: operating ? 'active' : 'disabled',
    regionExists,
    accountExists,
    missing,
    serviceItemCount: itemsOnSale(db, cityId).length,
  }
}
