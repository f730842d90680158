/** The points that a city adds for travel, in yuan; null when it has none. */
export interface TravelPoints {
  publicTransitFee: number | null
  taxiFee: number | null
}

export interface TravelFeeConfig extends TravelPoints {
  cityId: number
  cityName: string
}
