/** In yuan; null when the city has none. */
export interface TravelPoints {
  publicTransitFee: number | null
  taxiFee: number | null
}

export interface TravelFeeConfig extends TravelPoints {
  cityId: number
  cityName: string
}
