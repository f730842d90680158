import type { AddonTemplate, CatalogCity, CityItemRow } from '../catalog-types'

/** What one city changes about an item. Null leaves a value to headquarters. */
export interface CityServiceOverride {
  price: number | null
  durationMin: number | null
  name: string | null
  description: string | null
  coverImage: string | null
  /** A fraction of 1. */
  multiElderDiscountRate: number | null
  fulfillNight: number | null
  fulfillHoliday: number | null
}

export interface SheetAddon extends Pick<AddonTemplate, 'code' | 'name' | 'type'> {
  base_value: number
  city_value: number | null
}

export interface CityPricingSheet {
  city: CatalogCity
  services: CityItemRow[]
  addons: SheetAddon[]
}
