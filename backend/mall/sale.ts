import { hasMall } from '@/domain/home/has-mall'
import type { SiteConfig } from '@/domain/home/site-config'
import { compositionOf } from '../catalog/site-config'
import { Refusal } from '../core/answer'
import type { Caller } from '../core/auth'
import { localDate } from '../core/clock'
import { isPresent } from '../core/orgs'
import type { Db } from '../core/store'
import { serviceAddresses } from '../family/addresses'
import { cityRateFor } from '../finance/share-rules'
import { cityIdAt, openedCities } from '../location/cities'
import {
  type CitySale,
  mallProducts,
  type ProductRecord,
  type Qualification,
  type Sku,
} from './product-record'
import { parcelCity } from './shipping-addresses'

/** Where and when something is sold. Without a city, headquarters' shelf and prices hold. */
export interface Market {
  cityId?: number
  now: number
}

/**
 * The city that a request buys in. A family names one in which it has a service address, or gets
 * that of its default one; without any, it is the city to which the parcel goes. For a city that has
 * stopped, headquarters sells. Guests, who only look, may name any.
 */
export function buyerCity(
  db: Db,
  caller: Caller | undefined,
  { cityId, addressId }: { cityId?: unknown; addressId?: unknown },
): number | undefined {
  const asked = cityId ? Number(cityId) : undefined
  if (caller?.role !== 'family') return asked || undefined
  const homes = db(serviceAddresses)
    .list({ accountId: caller.id })
    .map(({ region_code }) => cityIdAt(db, region_code))
  const own = homes.length > 0 ? homes : [parcelCity(db, caller.id, addressId)]
  const city = asked ?? own[0]
  if (!own.includes(city)) {
    throw new Refusal(400, 'NOT_OWN_CITY', '您在该城市没有服务地址，请先添加')
  }
  return db(openedCities).get(city ?? 0)?.id
}

export const hasExpired = ({ validUntil }: Qualification, now: number) =>
  validUntil !== undefined && validUntil < localDate(now)

export const citySaleOf = (product: ProductRecord, cityId: number): CitySale =>
  product.citySales[cityId] ?? { authorized: true, saleEnabled: true }

/** A city's own goods are sold for as long as their seller runs it. */
const hasSeller = (db: Db, product: ProductRecord) =>
  product.city_id === undefined ||
  (isPresent(db, product) && db(openedCities).get(product.city_id) !== undefined)

/** Whether the mall is open. Headquarters closes it for the whole country with the banner of its home. */
export const isMallOpen = (db: Db) =>
  hasMall({ homeBlocks: compositionOf(db).setting?.value as SiteConfig['homeBlocks'] })

/** Whether a product is sold in a market: the one rule of sale. */
export const isOnSale = (db: Db, product: ProductRecord, market: Market) =>
  isOffered(db, product, market) && isMallOpen(db)

/** Whether a market's shelf holds a product, as its desks see it: also while the mall is closed. */
export function isOffered(db: Db, product: ProductRecord, { cityId, now }: Market) {
  const city = cityId === undefined ? undefined : citySaleOf(product, cityId)
  return (
    product.review_status === 'approved' &&
    product.isOnShelf &&
    hasSeller(db, product) &&
    !product.quals.some((qual) => hasExpired(qual, now)) &&
    (!city || (city.authorized && city.saleEnabled))
  )
}

export const productsOnSale = (db: Db, market: Market) =>
  db(mallProducts).list((product) => isOnSale(db, product, market))

/** What can be put into a cart: a SKU, or with the id null a product that has none. */
export type Unit = Omit<Sku, 'id'> & { id: number | null }

function ownUnits({ skus, plain }: ProductRecord): Unit[] {
  return plain ? [{ id: null, specName: '默认', status: 'on', ...plain }, ...skus] : skus
}

const cheapest = (units: Unit[]) =>
  units.filter(({ status }) => status === 'on').sort((a, b) => a.price - b.price)[0]

/** Where a price list names a unit. A product without sizes is its own first one. */
const placeIn = ({ id }: Unit) => id ?? 1

/** All units at a city's prices, the removed ones too. */
export function unitsOf(product: ProductRecord, cityId?: number): Unit[] {
  const units = ownUnits(product)
  const prices = cityId === undefined ? undefined : citySaleOf(product, cityId).prices
  if (!prices) return units
  return units.map((unit) => ({ ...unit, price: prices[placeIn(unit)] ?? unit.price }))
}

/**
 * The price list of a city that types a price: its shelf shows that one from then on. It holds for the
 * cheapest size, and for each that headquarters sells for no more than it.
 */
export function priceListAt(product: ProductRecord, cityId: number, price?: number) {
  // The dialogs send back what they show.
  if (price === ownCityPrice(product, cityId)) return citySaleOf(product, cityId).prices
  if (price === undefined) return undefined
  const highest = Math.max(price, listedPrice(product))
  const units = ownUnits(product).filter((unit) => unit.price <= highest)
  return Object.fromEntries(units.map((unit) => [placeIn(unit), price]))
}

/** The price that lists show, in yuan. */
export const listedPrice = (product: ProductRecord, cityId?: number) =>
  cheapest(unitsOf(product, cityId))?.price ?? 0

/** The same in a city that has a price of its own. */
export const ownCityPrice = (product: ProductRecord, cityId: number) =>
  citySaleOf(product, cityId).prices && listedPrice(product, cityId)

export const stockOf = (product: ProductRecord) =>
  ownUnits(product).reduce((sum, { stock, isRemoved }) => sum + (isRemoved ? 0 : stock), 0)

/** A unit as a family has chosen it, by the name that it read. Without one, today's holds. */
export interface Chosen {
  skuId: number | null
  spec?: string
}

/**
 * One unit at a city's price. Whether it is sold is `isOnSale` and its own `status`. One that is called
 * otherwise by now may be another size: the family has to choose again. Goods that were chosen before they
 * had sizes are the one that they have now; of several the family has to choose.
 */
export function unitOf(product: ProductRecord, { skuId, spec }: Chosen, cityId?: number) {
  const units = unitsOf(product, cityId)
  const left = units.filter(({ isRemoved }) => !isRemoved)
  const only = skuId === null && left.length === 1 ? left[0] : undefined
  return units.find(({ id, specName }) => id === skuId && specName === (spec ?? specName)) ?? only
}

/** Takes pieces out of the stock (negative) or puts them back. More than there is, is refused. */
export function moveStock(db: Db, productId: number, skuId: number | null, by: number) {
  const product = db(mallProducts).get(productId)!
  const held = skuId === null ? product.plain : product.skus.find(({ id }) => id === skuId)
  // A product that has been given SKUs since keeps what comes back in the first of them.
  const unit = held ?? (by > 0 ? product.skus[0] : undefined)
  if (!unit || unit.stock + by < 0) {
    throw new Refusal(
      409,
      'OUT_OF_STOCK',
      `「${product.name}」库存不足，仅剩 ${unit?.stock ?? 0} 件`,
    )
  }
  unit.stock += by
  db(mallProducts).put(product)
}

/** Counts pieces as sold, or after a refund (negative) as not sold. */
export function countSales(db: Db, productId: number, by: number) {
  const { sales } = db(mallProducts).get(productId)!
  db(mallProducts).update(productId, { sales: Math.max(0, sales + by) })
}

/** The commission on a product in a city, in percent. */
export const commissionRate = (db: Db, product: ProductRecord, cityId: number | undefined) =>
  product.commission_rate ?? cityRateFor(db, cityId, 'mall')
