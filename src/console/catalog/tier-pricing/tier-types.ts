export interface PricingRegionNode {
  /** The code of the division. */
  id: number
  name: string
  level: 'province' | 'city' | 'county'
  parentId?: number | null
  editable: boolean
  children?: PricingRegionNode[]
}

/** Rates are in percent, the others in yuan. */
export type TierField =
  | 'price'
  | 'monthlyPrice'
  | 'techRate'
  | 'techFloor'
  | 'fulfillBase'
  | 'fulfillOvertime'
  | 'fulfillNight'
  | 'fulfillHoliday'
  | 'fulfillMaterial'
  | 'minPrice'
  | 'maxPrice'
  | 'overKmPrice'
  | 'nightRate'
  | 'holidayRate'

/** Null sets no value at this level. */
export type TierValues = Record<TierField, number | null>

export interface RegionPriceConfig extends TierValues {
  enabled: boolean
}

export interface RegionPricing {
  /** The national values. */
  base: Partial<TierValues>
  /** The nodes that have prices of their own, by region id. */
  nodes?: Record<string, { regionId: number; regionLevel: string; config: RegionPriceConfig }>
}
