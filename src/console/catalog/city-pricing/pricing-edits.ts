import { parseNumber } from '@/console/kit'
import { fmtYuan } from '@/core/format/format'
import type { StatusEntry } from '@/core/status/status'
import type { CityItemRow } from '../catalog-types'
import { cityBody, cityErrors } from '../editor/city-form'
import { percentOf, textOf } from '../number-texts'
import type { CityServiceOverride, SheetAddon } from './city-pricing-types'

/** A row's values as they are typed; the discount in percent. */
export type PricingEdits = Record<Exclude<keyof CityServiceOverride, 'price'> | 'cityPrice', string>

export const FULFILMENT_FEES = [
  ['fulfillBase', '履约基准'],
  ['fulfillOvertime', '超时加收'],
  ['fulfillNight', '夜间加收'],
  ['fulfillHoliday', '节假日加收'],
  ['fulfillMaterial', '耗材加收'],
] as const

const discountOf = ({ multi_elder_discount_rate: rate }: CityItemRow) =>
  rate == null ? null : percentOf(rate)

export const editsOf = (row: CityItemRow): PricingEdits => ({
  name: row.city_name_override ?? '',
  description: row.city_description_override ?? '',
  coverImage: row.city_cover_image ?? '',
  durationMin: textOf(row.city_duration_min),
  cityPrice: textOf(row.city_price),
  techRate: textOf(row.tech_rate),
  techFloor: textOf(row.tech_floor),
  multiElderDiscountRate: textOf(discountOf(row)),
  fulfillBase: textOf(row.fulfill_base),
  fulfillOvertime: textOf(row.fulfill_overtime),
  fulfillNight: textOf(row.fulfill_night),
  fulfillHoliday: textOf(row.fulfill_holiday),
  fulfillMaterial: textOf(row.fulfill_material),
})

const asCityForm = ({ cityPrice, ...edits }: PricingEdits) => ({ ...edits, price: cityPrice })

/** A row obeys the checks of the city's item form. An empty field is no fault. */
export const editsError = (edits: PricingEdits) =>
  Object.values(cityErrors(asCityForm(edits))).find(Boolean)

const sentText = (typed: string) => (typed === '' ? null : typed.trim())

export const overrideOf = (edits: PricingEdits): CityServiceOverride => ({
  ...cityBody(asCityForm(edits)),
  price: parseNumber(edits.cityPrice),
  durationMin: parseNumber(edits.durationMin),
  name: sentText(edits.name),
  description: sentText(edits.description),
  coverImage: sentText(edits.coverImage),
})

export function cityState({ authorized, city_enabled }: CityItemRow): StatusEntry {
  if (!authorized) return { text: '未授权', tone: 'warning' }
  if (city_enabled == null) return { text: '默认上架', tone: 'info' }
  return city_enabled
    ? { text: '本地上架', tone: 'success' }
    : { text: '本地下架', tone: 'neutral' }
}

/** What an inspector reads in place of the fields. */
export function readonlyParts(row: CityItemRow) {
  const discount = discountOf(row)
  return [
    row.category_name ?? '',
    `城市价 ${fmtYuan(row.city_price ?? row.price)}`,
    `费率 ${row.tech_rate == null ? '默认' : `${row.tech_rate}%`}`,
    `多人折扣 ${discount === null ? '无' : `${discount}%`}`,
  ]
}

export function addonLine({ type, base_value, city_value }: SheetAddon) {
  const unit = type === 'percent' ? '%' : '元'
  return `基准 ${base_value}${unit} ｜ 本地 ${city_value == null ? '沿用基准' : city_value + unit}`
}
