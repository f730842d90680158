/** An amount in yuan. */
type Money = number | string

export interface MallSku {
  /** The SKU's id; null stands for a product without SKUs. */
  id: number | null
  /** The SKU's value of each dimension, joined by " / ". */
  specName: string
  price?: Money
  originalPrice?: Money
  stock: number
  status: string
}

/** Goods as a family reads them. A list brings only what its cards show. */
export interface MallProduct {
  id: number
  name: string
  subtitle?: string
  description?: string
  detail?: string
  category?: string
  price: Money
  stock?: number
  sales?: number
  thumbnailUrl?: string
  image_url?: string
  image_urls?: string[]
  tags?: string[]
  /** Whether a family may buy the product only once. */
  is_first_experience?: boolean
  skus?: MallSku[]
  spec_dimensions?: { name?: string; values?: string[] }[]
  ship_from?: string
  freight?: Money
  service_note?: string
  qualification_desc?: string
  brand?: string
  origin?: string
  material?: string
  applicable_people?: string
  usage_scene?: string
  warranty?: string
  delivery_days?: number
  usage_notes?: string
  status?: string
  review_status?: string | null
}

export interface ProductReviews {
  list?: { id: number; user_name?: string; star: number; content?: string; created_at: string }[]
  stats?: { total: number; avg_star: number; good_count: number }
}
