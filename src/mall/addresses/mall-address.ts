/** Where goods are delivered. Services have addresses of their own. */
export interface MallAddress {
  id: number
  version?: string
  contact_name: string
  contact_phone: string
  province: string
  city: string
  district: string
  detail: string
  is_default: boolean
}

/** A province, a city or a district. They are matched by name. */
export interface MallRegionNode {
  id: number
  name: string
  children?: MallRegionNode[]
}
