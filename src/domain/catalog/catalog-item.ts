import type { HousekeepingFields } from './housekeeping'

/** A service of the catalogue, as the public catalogue answers it. Amounts are in yuan. */
export interface CatalogItem extends HousekeepingFields {
  id: number
  name: string
  /** Names what is done for the price: an order brings that of what its family was shown. */
  version?: string
  /** What it was called before, and is called elsewhere. See `isNamedIn`. */
  other_names?: string[]
  /** The category, 1 to 8. Pages and business blocks count differently. */
  category_id: number
  biz_block: number
  /** The section of a category page that lists the item. */
  biz_group?: string
  biz_form?: 'activity' | 'consult' | (string & {})
  /** Only "on" is on sale. */
  status: 'on' | 'off'
  is_deleted?: boolean
  force_off?: boolean
  sort?: number

  price: number
  duration_min: number
  support_monthly?: boolean
  /** Whether the item is listed among the monthly plans of the home. */
  monthly_zone?: boolean
  monthly_price?: number | null
  monthly_times?: number | null

  is_hot?: boolean
  /** The smaller the weight, the further ahead the item stands among the hot ones. */
  hot_weight?: number
  cover_image?: string
  /** The pictures of the item's own page, at most nine. */
  gallery?: string[]
  icon?: string
  color?: string

  /** What the service includes, separated by "、". */
  description?: string
  sub_type?: string
  required_cert?: string
  cert_types?: string[]
  cert_type?: string
  tools?: (string | { name: string })[]
  is_medical?: boolean
  /** Whether the elder is served away from home, as at a hospital, or somebody goes there for him. */
  is_away?: boolean
  /** See `isFirstTrial`. */
  is_first_trial?: boolean
  /** Whether only an elder gets it whose family has signed a care plan for that month. */
  plan_required?: boolean
  /** Whether the travel notice has to be accepted, as for outings. */
  require_travel_agreement?: boolean
  /**
   * Whether pictures of the visit may go to children who live elsewhere. Only festival care has it.
   */
  photo_feedback?: boolean

  specs?: ItemSpec[]
  item_meta?: ItemMeta
}

/** What headquarters allows a city to set for an item. For the consoles only. */
export interface ItemCaps {
  /** A rate in percent, like `tech_rate_cap`; the other caps are in yuan. */
  tech_rate_ref?: number | null
  tech_rate_cap?: number | null
  tech_floor_cap?: number | null
  fulfill_base_cap?: number | null
  fulfill_overtime_cap?: number | null
  fulfill_night_cap?: number | null
  fulfill_holiday_cap?: number | null
  fulfill_material_cap?: number | null
}

/** A choice that the family makes for an item. */
export interface ItemSpec {
  key: string
  label: string
  /** "multi" allows several choices; any other value only one. */
  type?: 'single' | 'multi'
  required?: boolean
  /** The label names the option; the surcharge is in yuan. */
  options: { label: string; priceDelta: number }[]
}

/** The chosen option labels by spec key, by item id. */
export type SpecSelections = Record<string, Record<string, string | string[]>>

export interface ItemMeta {
  /** The section of the medical page that lists the item. */
  tab_key?: 'solo' | 'postop' | 'ltci' | 'medical' | (string & {})
  risk_level?: 'high' | 'medium' | 'low'
  order_required?: 'must' | 'suggest' | 'none'
  service_form?: 'onsite' | 'inhouse'
  /** Whether the item can be claimed on the long-term-care insurance. */
  long_term_care?: boolean
  /** The organisation whose own item this is. */
  provider_org_id?: number | string | null
  description?: string
  contraindication?: string
  consent_note?: string

  dinerOptions?: CookingOption[]
  ingredientOptions?: CookingOption[]
  tasteOptions?: string[]
}

export interface CookingOption {
  key: string
  label: string
  /** In cents, unlike every other amount of an item. */
  priceDelta: number
}
