import { safeObject } from '@/core/format/safe'
import { asFlag, asId, asIds, asText } from '@/core/router/params'
import type { SpecSelections } from '@/domain/catalog/catalog-item'

const asTrimmed = (value: unknown) => asText(value)?.trim() ?? ''

const isChoice = (value: unknown) => [value].flat().every((label) => typeof label === 'string')

const asSpecSelections = (value: unknown) =>
  Object.fromEntries(
    Object.entries(safeObject(value)).map(([id, chosen]) => [
      id,
      Object.fromEntries(Object.entries(safeObject(chosen)).filter(([, one]) => isChoice(one))),
    ]),
  ) as SpecSelections

/** What the screens before the checkout have settled already. */
export const BOOKING_PARAMS = {
  itemIds: asIds,
  itemId: asId,
  categoryId: asId,
  /** The institution that carries out medical care. */
  providerOrgId: asId,
  providerRegionId: asId,
  providerName: asTrimmed,
  providerDistance: asTrimmed,
  /** That institution's staff do not come to the home. */
  isAtHospital: asFlag,
  /** How a dish is wanted, in words for its cook. */
  remark: asTrimmed,
  /** How a dish is wanted, as its options, which have their price. */
  specSelections: asSpecSelections,
}

type Params = { [Name in keyof typeof BOOKING_PARAMS]: ReturnType<(typeof BOOKING_PARAMS)[Name]> }

export const bookingRouteOf = ({ itemIds, itemId, ...rest }: Params) => ({
  ...rest,
  itemIds: itemIds.length === 0 && itemId ? [itemId] : [...new Set(itemIds)],
})

export type BookingRoute = ReturnType<typeof bookingRouteOf>
