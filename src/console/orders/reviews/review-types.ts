export type ReviewKind = 'mall' | 'service'

export type ReviewMove = 'top' | 'untop' | 'hide' | 'unhide' | 'approve' | 'reject'

/** A family's review as staff read it. */
export interface ModeratedReview {
  id: number
  /** All but "service" is about a product of the mall. */
  review_type: string
  order_no: string
  user_name?: string
  is_anonymous?: boolean
  created_at: string

  star?: number
  /** "good", "medium" or "bad". */
  level?: string
  content?: string
  tags?: string[]
  images?: string[]

  caregiver_name?: string
  service_item_names?: string[]
  caregiver_star?: number
  caregiver_content?: string
  caregiver_tags?: string[]
  caregiver_images?: string[]

  platform_star?: number
  response_speed?: number
  service_quality?: number
  after_sale?: number
  price_transparency?: number
  platform_content?: string

  /** "approved", "rejected", or "pending" while it is held for a sensitive word. */
  review_status?: string
  is_top?: boolean
  is_hidden?: boolean
  reply?: string
  append_content?: string
  append_images?: string[]
}
