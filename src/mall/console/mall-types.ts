import type { MallOrder } from '../mall-order'

export type OnOff = 'on' | 'off'
export type ReviewStatus = 'pending' | 'approved' | 'rejected'

export interface MallOrderRow
  extends Pick<
    MallOrder,
    | 'id'
    | 'order_no'
    | 'status'
    | 'total_amount'
    | 'receiver_name'
    | 'receiver_phone'
    | 'receiver_address'
    | 'tracking_no'
  > {
  user_phone?: string
  city_name?: string
  items_snapshot: { name: string; quantity: number }[]
  commission_amount?: number | null
  /** In percent. */
  commission_rate_snapshot?: number
  franchisee_amount?: number
  /** The request that waits for a decision. */
  refund_id?: number
}

/** Who owns a category or a product. */
export interface Owned {
  source?: 'hq' | 'city'
  city_id?: number | null
}

interface QualRequirement {
  name: string
  required: boolean
}

export interface MallCategory extends Owned {
  id: number
  /** Products name their category by it. */
  name: string
  sort: number
  status?: OnOff
  city_name?: string
  required_quals?: QualRequirement[]
}

export interface MallProductQual {
  qual_name: string
  cert_no?: string
  /** Its first 10 characters are the date. */
  valid_until?: string
  photo_urls?: string[]
  /** In the order of the addresses. */
  photo_keys?: string[]
  expired?: boolean
  expiring?: boolean
}

/** The backend spells these either way. */
export interface AdminSku {
  spec_name?: string
  specName?: string
  price?: number | null
  stock?: number | null
  sku_code?: string
  skuCode?: string
  barcode?: string
  original_price?: number | null
  originalPrice?: number | null
  status?: OnOff
}

export interface AdminMallProduct extends Owned {
  id: number
  name: string
  category: string
  description?: string
  image_url?: string
  image_urls?: string[]
  /** Of its cheapest SKU on sale. */
  price: number
  stock: number
  sales: number
  /** The national shelf. */
  status: OnOff
  review_status?: ReviewStatus
  review_reject_reason?: string
  submitted_by?: string
  created_at?: string
  has_expiring_qual?: boolean
  has_expired_qual?: boolean
  /** These three are of the account's own city. */
  my_authorized?: boolean
  my_sale_enabled?: boolean
  my_price?: number | null
  is_first_experience?: boolean
  subtitle?: string
  brand?: string
  origin?: string
  material?: string
  applicable_people?: string
  usage_scene?: string
  usage_notes?: string
  warranty?: string
  ship_from?: string
  service_note?: string
  tags?: string[]
  delivery_days?: number | null
  freight?: number | null
  qualification_desc?: string
  spec_dimensions?: { name?: string; values?: (string | number)[] }[]
  skus?: AdminSku[]
  quals?: MallProductQual[]
}

export interface MallProductReviewLog {
  id: number
  /** Any but "approve" and "reject" is a submission. */
  action: string
  actor: string
  reason?: string
  created_at: string
}

export interface CityConfig {
  city_id: number
  city_name: string
  authorized: boolean
  sale_enabled: boolean
  city_price: number | null
  mall_commission_rate?: number
}

export interface MallProductCityConfig {
  product: { id: number; name: string; price: number; commission_rate: number | null }
  cities: CityConfig[]
}

/** What is left out stays as it is; a `price` of null is headquarters' price. */
export interface CityConfigUpdate {
  cityId: number
  authorized?: boolean
  saleEnabled: boolean
  price?: number | null
}

export interface CityConfigResult {
  cityId: number
  ok: boolean
  error?: string
}
