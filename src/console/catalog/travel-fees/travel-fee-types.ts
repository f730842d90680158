/** What a family of the city pays for the way, in yuan; null where nothing is set. */
export interface TravelPoints {
  publicTransitFee: number | null
  taxiFee: number | null
}

export interface TravelFeeConfig extends TravelPoints {
  cityId: number
  cityName: string
}
