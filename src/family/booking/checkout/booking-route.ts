import { safeObject } from '@/core/format/safe'
import type { SpecSelections } from '@/domain/catalog/catalog-item'

/** Links bring every value as text. */
export type BookingParams = {
  /** Joined by ",". */
  itemIds: string | number
  itemId: string | number
  categoryId: string | number
  /** The institution that carries out medical care. */
  providerOrgId: string | number
  providerRegionId: string | number
  providerName: string
  providerDistance: string
  /** How a dish is wanted, for its cook, … */
  remark: string
  /** … and the same as its options, which have their price. */
  specSelections: SpecSelections
}

/** What the screens before the checkout have settled already. */
export function readBookingRoute(params: Partial<BookingParams>) {
  const several = idsOf(params.itemIds)
  return {
    itemIds: several.length > 0 ? several : idsOf(params.itemId).slice(0, 1),
    categoryId: Number(params.categoryId) || undefined,
    specSelections: safeObject<SpecSelections>(params.specSelections) as SpecSelections,
    remark: textOf(params.remark),
    providerOrgId: Number(params.providerOrgId) || undefined,
    providerRegionId: Number(params.providerRegionId) || undefined,
    providerName: textOf(params.providerName),
    providerDistance: textOf(params.providerDistance),
  }
}

export type BookingRoute = ReturnType<typeof readBookingRoute>

const idsOf = (value: unknown) => [
  ...new Set(
    String(value ?? '')
      .split(',')
      .map(Number)
      .filter((id) => Number.isFinite(id) && id > 0),
  ),
]

const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '')
