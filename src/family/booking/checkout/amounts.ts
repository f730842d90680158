import { centsToYuan, yuanToCents } from '@/core/format/format'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import type { CatalogQuote } from '@/domain/catalog/catalog-quote'

const DEFAULT_MIN_ORDER_AMOUNT = 50

/** The least that an order may cost, in yuan: the platform's trade rules may set it, 0 for none. */
export function minimumOf(rules: { minOrderAmount?: number } | undefined) {
  const minimum = Number(rules?.minOrderAmount ?? Number.NaN)
  return minimum >= 0 ? minimum : DEFAULT_MIN_ORDER_AMOUNT
}

/** What a booking may come to. It is good until the server has priced that. */
export const estimateOf = (selected: readonly CatalogItem[], elderCount: number) =>
  centsToYuan(selected.reduce((sum, { price }) => sum + yuanToCents(price), 0) * elderCount)

interface Order {
  quote: CatalogQuote | null
  estimate: number
  minimum: number
  itemIds: readonly number[]
  isCatalogLoaded: boolean
}

export function isUnderMinimum({ quote, estimate, minimum, itemIds, isCatalogLoaded }: Order) {
  if (quote) return quote.totalAmount < minimum
  return itemIds.length > 0 && isCatalogLoaded && estimate < minimum
}

/** What the visit's hour and day cost more. */
export const hourFeesIn = ({ addons }: CatalogQuote) =>
  addons?.filter(({ code }) => code === 'night' || code === 'holiday') ?? []

/** Words a discount: 10 % off is "9折". */
export const discountText = (rate: number) => ((1 - rate) * 10).toFixed(1).replace(/\.0$/, '')
