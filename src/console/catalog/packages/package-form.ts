import { isMistyped, parseNumber } from '@/console/kit'
import type { FormErrors } from '@/core/form/use-form'
import { textOf } from '../number-texts'
import type { PackageRow } from './package-types'

export const PACKAGE_TAGS = ['日常照护', '康复理疗', '医疗护理', '节日关怀', '康养生态']

export type PackageForm = ReturnType<typeof packageForm>

export const packageForm = (row: Partial<PackageRow> = {}) => ({
  name: row.name ?? '',
  description: row.description ?? '',
  price: textOf(row.price),
  maxPrice: textOf(row.max_price),
  times: textOf(row.times ?? 4),
  tag: row.tag || '日常照护',
  categoryId: row.category_id ?? null,
  itemIds: row.items?.map(({ id }) => id) ?? [],
  cityIds: row.authCityIds ?? [],
  supportMonthly: row.support_monthly === true,
  monthlyPrice: textOf(row.monthly_price),
  monthlyZone: row.monthly_zone === true,
  isHot: row.is_hot === true,
  hotWeight: textOf(row.hot_weight ?? 100),
  notice: row.notice ?? '',
  certTypes: row.cert_types ?? [],
  version: row.version,
})

const OPTIONAL_NUMBERS = [
  ['maxPrice', '最高限价'],
  ['times', '服务次数'],
  ['monthlyPrice', '包月价'],
  ['hotWeight', '热门权重'],
] as const

export function packageErrors(form: PackageForm): FormErrors<PackageForm> {
  if (!form.name.trim()) return { name: '请填写套餐名称' }
  if (!Number.isFinite(parseNumber(form.price))) return { price: '请填写正确的套餐价格' }
  const wrong = OPTIONAL_NUMBERS.find(([field]) => isMistyped(form[field]))
  return wrong ? { [wrong[0]]: `${wrong[1]}需为数字` } : {}
}

export const packageBody = ({ version: _, ...form }: PackageForm) => ({
  ...form,
  // The weight in plain digits, whatever the keyboard wrote.
  hotWeight: textOf(parseNumber(form.hotWeight)),
  name: form.name.trim(),
  price: parseNumber(form.price),
  maxPrice: parseNumber(form.maxPrice),
  times: parseNumber(form.times) || 4,
  monthlyPrice: parseNumber(form.monthlyPrice),
})
