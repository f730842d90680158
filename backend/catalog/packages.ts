import type { ServicePackage } from '@/domain/catalog/service-package'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { sampleCities } from '../location/cities'
import { catalogItems, cityOfQuery, itemsOnSale, notOpen } from './items'
import { sampleCityPackages, samplePackages } from './sample-packages'

/** A package as headquarters keeps it. */
export interface PackageRecord extends Omit<ServicePackage, 'items' | 'total_duration'> {
  status: 'on' | 'off'
  force_off?: boolean
  item_ids: number[]
  /** The cities that may sell it. */
  city_ids: number[]
}

/** What one city changes about a package. */
interface CityPackage extends Row {
  cityId: number
  packageId: number
  local_name?: string | null
  /** In yuan. */
  price?: number | null
  enabled?: boolean | null
}

const servicePackages = collection<PackageRecord>('service_packages')
const cityPackages = collection<CityPackage>('city_packages')

export const packages: Area = {
  name: 'packages',
  routes(api) {
    api.get('/api/v1/catalog/packages', 'public', ({ db, query }) => {
      const city = cityOfQuery(db, query)
      const list = packagesOnSale(db, city?.id)
      return city === null ? notOpen(list) : { list }
    })
  },
  seedsAfter: ['catalog'],
  seed(db) {
    const idOf = (name: string) => db(catalogItems).find({ name })!.id
    for (const { items, ...record } of samplePackages) {
      db(servicePackages).insert({
        ...record,
        status: 'on',
        item_ids: items.map(idOf),
        city_ids: sampleCities.map(({ id }) => id),
      })
    }
    for (const { name, ...change } of sampleCityPackages) {
      db(cityPackages).insert({ ...change, packageId: db(servicePackages).find({ name })!.id })
    }
  },
}

/** The packages that families can order, at the prices of the city; without one, anywhere. */
export function packagesOnSale(db: Db, cityId?: number): ServicePackage[] {
  const onSale = new Map(itemsOnSale(db, cityId).map((item) => [item.id, item]))
  return db(servicePackages)
    .list({ status: 'on' })
    .flatMap(({ status: _, force_off, item_ids, city_ids, ...record }) => {
      const own = db(cityPackages).find({ cityId, packageId: record.id })
      const isSold = cityId === undefined || (city_ids.includes(cityId) && own?.enabled !== false)
      if (force_off || !isSold) return []
      const items = item_ids.flatMap((id) => db(catalogItems).get(id) ?? [])
      return {
        ...record,
        local_name: own?.local_name,
        price: own?.price ?? record.price,
        total_duration: items.reduce((sum, { duration_min }) => sum + duration_min, 0),
        items: items.map((item) => ({
          id: item.id,
          name: item.name,
          price: onSale.get(item.id)?.price ?? item.price,
          durationMin: item.duration_min,
          certType: item.cert_types?.join('、') ?? '',
          description: item.description,
          isMedical: item.is_medical ?? false,
          available: onSale.has(item.id),
        })),
      }
    })
    .sort((a, b) => a.sort - b.sort || a.id - b.id)
}
