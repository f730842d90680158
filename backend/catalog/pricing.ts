import type { CatalogItem, ItemSpec, SpecSelections } from '@/domain/catalog/catalog-item'
import type { CatalogQuote } from '@/domain/catalog/catalog-quote'
import { cents, yuan } from '../core/money'

const GROUP_DISCOUNT = 0.1
const EXTRA_CAREGIVER_CENTS = 2000
const NIGHT_CENTS = 3000
const NIGHT_SLOTS = ['19:00', '22:00']

interface Booking {
  /** At the prices of the city. */
  items: CatalogItem[]
  elderCount: number
  caregiverCount: number
  /** "HH:mm". */
  scheduledTime: string
  specSelections?: SpecSelections
}

/** An item as an order keeps it, whatever becomes of the catalogue. */
export interface ItemSnapshot
  extends Pick<
    CatalogItem,
    'id' | 'name' | 'description' | 'sub_type' | 'is_medical' | 'item_meta'
  > {
  durationMin: number
  /** The labels of the chosen options. */
  options: string[]
  specDelta: number
  /** What was paid for this item, and comes back when it is not done. */
  finalPrice: number
}

interface AddonSnapshot {
  code: 'discount' | 'caregiver' | 'night'
  name: string
  /** Negative for a discount. */
  amount: number
  /** The amount is already within the prices of the items, as this share of them. */
  rate?: number
}

export interface Price extends Omit<CatalogQuote, 'items' | 'addons'> {
  items: ItemSnapshot[]
  addons: AddonSnapshot[]
}

/**
 * What a booking costs, for its quote and for its order. The total is the sum of the items' final
 * prices and of the add-ons that are not within them.
 */
export function priceOf(booking: Booking): Price {
  const elderCount = Math.max(1, booking.elderCount)
  const discountRate = elderCount >= 2 ? GROUP_DISCOUNT : 0
  const lines = booking.items.map((item) => {
    const options = chosenOptions(item, booking.specSelections)
    const base = cents(item.price) * elderCount
    const discount = Math.round(base * discountRate)
    const specDelta = sum(options.map(({ priceDelta }) => cents(priceDelta)))
    return { item, options, base, discount, specDelta, final: base - discount + specDelta }
  })
  const discount = sum(lines.map((line) => line.discount))

  const caregivers = caregiversFor(elderCount, booking.caregiverCount)
  const nursing = caregivers.extra * EXTRA_CAREGIVER_CENTS
  const night = NIGHT_SLOTS.includes(booking.scheduledTime) ? NIGHT_CENTS : 0
  const total = sum(lines.map((line) => line.final)) + nursing + night

  const addons: AddonSnapshot[] = [
    { code: 'discount', name: '多人服务折扣', amount: yuan(-discount), rate: discountRate },
    { code: 'caregiver', name: '额外护理员', amount: yuan(nursing) },
    { code: 'night', name: '夜间服务加价', amount: yuan(night) },
  ]
  return {
    totalAmount: yuan(total),
    baseAmount: yuan(sum(lines.map((line) => line.base))),
    elderCount,
    discountAmount: yuan(discount),
    discountRate,
    nursingFee: yuan(nursing),
    caregiverCount: caregivers.count,
    caregiverAdjusted: caregivers.count !== booking.caregiverCount,
    caregiverNote: caregivers.note,
    durationMin: sum(lines.map(({ item }) => item.duration_min)),
    // Nothing collects money after the service, so all of it is paid ahead.
    prepaidAmount: yuan(total),
    balanceAmount: 0,
    items: lines.map(({ item, options, specDelta, final }) => ({
      id: item.id,
      name: item.name,
      description: item.description,
      sub_type: item.sub_type,
      is_medical: item.is_medical,
      item_meta: item.item_meta,
      durationMin: item.duration_min,
      options: options.map(({ label }) => label),
      specDelta: yuan(specDelta),
      finalPrice: yuan(final),
    })),
    addons: addons.filter(({ amount }) => amount !== 0),
  }
}

/** One or two caregivers for one elder, two or three for more: a wish within that stands. */
function caregiversFor(elderCount: number, wished: number) {
  const least = elderCount >= 2 ? 2 : 1
  const most = least + 1
  const count = Math.min(most, Math.max(least, Math.trunc(wished) || least))
  const note =
    count === wished
      ? ''
      : `${elderCount}位老人可安排${least}至${most}名护理员，已为您调整为${count}名`
  return { count, extra: count - least, note }
}

/** Options that the item does not have count for nothing. */
function chosenOptions({ id, specs = [] }: CatalogItem, selections: SpecSelections = {}) {
  return specs.flatMap((spec) => {
    const labels = chosenLabels(spec, selections[id])
    return spec.options.filter(({ label }) => labels.includes(label))
  })
}

export function chosenLabels({ key }: ItemSpec, selection?: SpecSelections[string]): string[] {
  return [selection?.[key] ?? []].flat().filter(Boolean)
}

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)

/** Splits an amount in cents by weight, so that the shares make up all of it. */
export function sharesOf(total: number, weights: number[]): number[] {
  const allWeights = sum(weights)
  let [weightSoFar, given] = [0, 0]
  return weights.map((weight) => {
    weightSoFar += weight
    const share = Math.round((total * weightSoFar) / allWeights) - given
    given += share
    return share
  })
}
