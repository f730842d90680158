/** Several services that are ordered as one, as the family app reads them. Amounts are in yuan. */
export interface ServicePackage {
  id: number
  name: string
  /** The city's own name for it. */
  local_name?: string | null
  tag: string
  description: string
  notice?: string
  /** Of one visit. */
  price: number
  support_monthly: boolean
  monthly_zone: boolean
  monthly_price: number | null
  /** Visits in one monthly period. */
  times: number
  /** Minutes of one visit. */
  total_duration: number
  is_hot: boolean
  hot_weight: number
  sort: number
  cover_image?: string
  items: PackageItem[]
}

export interface PackageItem {
  id: number
  name: string
  /** When it is ordered alone. */
  price: number
  durationMin: number
  certType: string
  description?: string
  isMedical: boolean
  /** On sale in the city. */
  available: boolean
}
