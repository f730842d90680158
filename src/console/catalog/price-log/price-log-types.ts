export interface PriceChangeLog {
  id: number
  targetType: 'hq_item' | 'city_config'
  targetId: number
  itemName?: string
  /** The name of the city, or of a tier's division. */
  cityName?: string
  field: string
  oldValue?: string | number | boolean | null
  newValue?: string | number | boolean | null
  operatorName?: string
  reason?: string
  createdAt: string
}
