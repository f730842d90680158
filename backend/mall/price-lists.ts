import { cents, yuan } from '../core/money'
import type { Area } from '../core/platform'
import { type CitySale, mallProducts, type ProductRecord } from './product-record'
import { listedPrice, placeIn, unitsOf } from './sale'

/** A sale as it was kept before cities had price lists: the price of one size moved all others. */
interface MovedSale extends CitySale {
  price?: number
  sizeId?: number | null
  /** In yuan. The oldest have none: their price was for what was cheapest. */
  shift?: number
}

/**
 * Gives such a city the list of what its families saw. What was moved below the price that it had
 * typed, down to nothing, has headquarters' price again.
 */
export const priceLists: Area = {
  name: 'mall-price-lists',
  seed(db) {
    for (const product of db(mallProducts).list()) {
      const sales = Object.entries<MovedSale>(product.citySales)
      if (!sales.some(([, { price }]) => price !== undefined)) continue
      const citySales = sales.map(([id, sale]) => [id, listed(product, sale)])
      db(mallProducts).update(product.id, { citySales: Object.fromEntries(citySales) })
    }
  },
}

function listed(product: ProductRecord, { price, sizeId, shift, ...sale }: MovedSale): CitySale {
  if (price === undefined) return sale
  const by = cents(shift ?? price - listedPrice(product))
  const prices = unitsOf(product).map((unit) => [
    placeIn(unit),
    unit.id === sizeId ? price : yuan(cents(unit.price) + by),
  ])
  return { ...sale, prices: Object.fromEntries(prices.filter(([, seen]) => seen! >= price)) }
}
