/** What an item of the housekeeping zone (business block 8) carries beside the common fields. */
export interface HousekeepingFields {
  /** "instant" is ordered at once; for "agency" the family leaves its phone number. */
  service_kind?: 'instant' | 'agency'
  worker_type?: string | null
  badge?: 'none' | 'hot' | 'new' | 'free_consult'
  pricing_unit?: 'per_time' | 'per_hour' | 'per_sqm'
  start_price?: number | null
  /** The profile that a family needs before it orders. */
  archive_type?: 'none' | 'housekeeping' | 'elder_care' | 'maternity' | 'repair_move'
  /** The key of the item's block; the zone does not show an item without one. */
  hk_block?: string | null
  content_items?: string[]
  pricing_rules?: SurchargeRules
  /** Whose housekeepers take it; 0 is everybody's. */
  hk_provider_id?: number
}

/** What holidays, stairs and distance add to a price. A rule at 0 is off. */
interface SurchargeRules {
  holidayPercent: number
  /** What each floor without a lift adds, in yuan. */
  floorNoElevatorAmount: number
  remoteThresholdKm: number
  remoteAmount: number
}

/** A group of items in the housekeeping zone. */
export interface HousekeepingBlock {
  key: string
  name: string
  icon: string
  subtitle: string
  sort: number
  visible: boolean
  item_count?: number
  item_on_count?: number
}

/** What the `sub_type` of a housekeeping item names. */
export interface HousekeepingSubcategory {
  name: string
  sort: number
  status: 'on' | 'off'
  itemCount: number
}

/** The times within which a housekeeper comes: not at an hour. */
export const HK_TIME_BANDS = [
  { key: '09:00-12:00', label: '09:00 - 12:00', icon: 'sun' },
  { key: '12:00-15:00', label: '12:00 - 15:00', icon: 'sun' },
  { key: '15:00-18:00', label: '15:00 - 18:00', icon: 'cloud-sun' },
  { key: '18:00-21:00', label: '18:00 - 21:00', icon: 'moon' },
] as const
