import type { CatalogItem, ItemCaps, ItemSpec } from '@/domain/catalog/catalog-item'
import { yuan } from '../core/money'
import { collection, type Db, type Row } from '../core/store'
import { openedCities } from '../location/cities'

/** A service as headquarters keeps it, with the price that holds where a city has none of its own. */
export interface ItemRecord extends CatalogItem, ItemCaps {
  /** The cities that may sell it. */
  city_ids: number[]
  created_at?: string
}

/** What one city changes about an item. */
interface CityService extends Row {
  cityId: number
  itemId: number
  /** In yuan. */
  price?: number | null
  /** False takes the item off sale in the city. */
  enabled?: boolean | null
}

interface CatalogCategory extends Row {
  name: string
  icon: string
  sort: number
}

export const catalogItems = collection<ItemRecord>('catalog_items')
export const cityServices = collection<CityService>('city_services')
export const categories = collection<CatalogCategory>('catalog_categories')

/** The opened city of a query; undefined without one, null for a city that is not opened. */
export function cityOfQuery(db: Db, query: URLSearchParams) {
  const id = query.get('cityId')
  return id ? (db(openedCities).get(Number(id)) ?? null) : undefined
}

/** What the apps read while their city is not opened: the offer of the whole country to look at. */
export const notOpen = (list: unknown[]) => ({
  cityStatus: 'not_open',
  message: '该城市暂未开通服务',
  list,
})

/** What is on sale, at the prices of the city; without one, what is on sale anywhere. */
export function itemsOnSale(db: Db, cityId?: number): CatalogItem[] {
  const changes = new Map(
    db(cityServices)
      .list({ cityId })
      .map((service) => [service.itemId, service]),
  )
  return db(catalogItems)
    .list(
      (item) =>
        isOnSale(item) &&
        (cityId === undefined ||
          (item.city_ids.includes(cityId) && changes.get(item.id)?.enabled !== false)),
    )
    .map(({ city_ids: _, ...item }) => ({
      ...item,
      price: changes.get(item.id)?.price ?? item.price,
      required_cert: item.cert_types?.join('、'),
      specs: [...(item.specs ?? []), ...cookingSpecs(item)],
    }))
}

const isOnSale = ({ status, is_deleted, force_off }: CatalogItem) =>
  status === 'on' && !is_deleted && !force_off

/** The options of a dish are specs too, so that quote and order charge them. */
function cookingSpecs({ item_meta = {} }: CatalogItem): ItemSpec[] {
  const { dinerOptions = [], ingredientOptions = [], tasteOptions = [] } = item_meta
  const priced = (options: typeof dinerOptions) =>
    options.map(({ label, priceDelta }) => ({ label, priceDelta: yuan(priceDelta) }))
  const specs: ItemSpec[] = [
    { key: 'diners', label: '用餐人数', required: true, options: priced(dinerOptions) },
    { key: 'ingredients', label: '食材规格', required: true, options: priced(ingredientOptions) },
    {
      key: 'tastes',
      label: '口味偏好',
      type: 'multi',
      options: tasteOptions.map((label) => ({ label, priceDelta: 0 })),
    },
  ]
  return specs.filter(({ options }) => options.length > 0)
}
