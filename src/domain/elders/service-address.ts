/** A place where care is delivered, as the server answers it. */
export type ServiceAddress = {
  id: number
  version?: string
  contact_name: string
  contact_phone: string
  /** Community, building, unit and door. Older records begin it with the names of the region. */
  detail: string
  /** The code of the district. */
  region_code: string
  province: string | null
  city: string | null
  district: string | null
  /** The service area; null where no caregiver comes. */
  area_id: number | null
  area_name: string | null
  lat: number | null
  lng: number | null
  floor_count: number | null
  has_elevator: 'yes' | 'no' | null
  /** "none", "free", or anything else for paid parking. */
  parking: string | null
  is_default: boolean
}

/** What creates or changes an address. The server decides on the service area. */
export type AddressSaveBody = {
  contactName: string
  contactPhone: string
  detail: string
  regionCode: string
  province: string | null
  city: string | null
  district: string | null
  /** The service area that the phone is in, as a suggestion. */
  areaId?: number
  lat: number | null
  lng: number | null
  floorCount: number | null
  hasElevator: string | null
  parking: string | null
  /** Set once the user has said that the detail is right, though it names another region. */
  isRegionSure?: true
  /**
   * Whether the detail means the place that is known already: of a new address where the phone is, of a
   * changed one the home as it was. Asked only where neither words nor the map tell.
   */
  isSamePlace?: boolean
}

/** A visit that still goes to an address as it was before it was changed or deleted. */
export type VisitLeftBehind = {
  id: number
  title: string
  scheduled_date?: string
  scheduled_time?: string
  /** The family has asked to cancel it, and waits for an answer. */
  cancel_requested?: boolean
  /** Where the later visits of its package go instead. */
  later_door?: string | null
}

/** What stands at a position. */
export type ResolvedLocation = {
  /** The nearest point of interest. */
  poi?: string
  roadAddress?: string
  fullAddress?: string
  province?: string
  city?: string
  district?: string
  regionCode?: string
}

export type DefaultRegion = { ok: boolean; regionCode?: string; regionLabel?: string }
