import { parseNumber } from '@/console/kit'
import type { FormErrors } from '@/core/form/use-form'
import type { CityItemRow } from '../catalog-types'
import { asText } from './item-form'
import { aboveZero, from, unless, wholeFrom } from './number-checks'

export type CityForm = ReturnType<typeof formOfCityRow>

/** The values in force for the city: its own where it has one, else those of headquarters. */
export function formOfCityRow(row: CityItemRow) {
  const discount = row.multi_elder_discount_rate
  return {
    name: row.city_name_override ?? row.name ?? '',
    price: asText(row.city_price ?? row.price),
    durationMin: asText(row.city_duration_min ?? row.duration_min),
    description: row.city_description_override ?? row.description ?? '',
    coverImage: row.city_cover_image ?? row.cover_image ?? '',
    techRate: asText(row.tech_rate),
    techFloor: asText(row.tech_floor),
    // 0.07 × 100 is 7.000000000000001.
    multiElderDiscountRate: discount == null ? '' : asText(Number((discount * 100).toFixed(4))),
    fulfillBase: asText(row.fulfill_base),
    fulfillOvertime: asText(row.fulfill_overtime),
    fulfillNight: asText(row.fulfill_night),
    fulfillHoliday: asText(row.fulfill_holiday),
    fulfillMaterial: asText(row.fulfill_material),
  }
}

export function cityErrors(form: CityForm): FormErrors<CityForm> {
  const fee = (text: string, label: string) =>
    unless(text, from(0), `本城${label}需为不小于 0 的数字`)
  return {
    durationMin: unless(form.durationMin, wholeFrom(1), '本城服务时长需为大于 0 的整数分钟'),
    price: unless(form.price, aboveZero, '本城覆盖价需为大于 0 的数字'),
    techRate: unless(form.techRate, from(0, 100), '本城技术服务费费率需在 0-100% 之间'),
    techFloor: fee(form.techFloor, '保底扣费'),
    multiElderDiscountRate: unless(
      form.multiElderDiscountRate,
      from(0, 50),
      '本城多人折扣需在 0-50% 之间',
    ),
    fulfillBase: fee(form.fulfillBase, '履约基准'),
    fulfillOvertime: fee(form.fulfillOvertime, '超时加收'),
    fulfillNight: fee(form.fulfillNight, '夜间加收'),
    fulfillHoliday: fee(form.fulfillHoliday, '节假日加收'),
    fulfillMaterial: fee(form.fulfillMaterial, '耗材加收'),
  }
}

/** What is blank, as "" or null, clears the city's own value. */
export function cityBody(form: CityForm) {
  const discount = parseNumber(form.multiElderDiscountRate)
  return {
    name: form.name,
    price: asText(parseNumber(form.price)),
    durationMin: asText(parseNumber(form.durationMin)),
    description: form.description,
    coverImage: form.coverImage.trim(),
    techRate: parseNumber(form.techRate),
    techFloor: parseNumber(form.techFloor),
    multiElderDiscountRate: discount === null ? null : Number((discount / 100).toFixed(6)),
    fulfillBase: parseNumber(form.fulfillBase),
    fulfillOvertime: parseNumber(form.fulfillOvertime),
    fulfillNight: parseNumber(form.fulfillNight),
    fulfillHoliday: parseNumber(form.fulfillHoliday),
    fulfillMaterial: parseNumber(form.fulfillMaterial),
  }
}

export const capText = (cap: number | string | null | undefined, unit: string) =>
  asText(cap) === '' ? '总部未配置上限' : `总部上限 ${cap}${unit}`
