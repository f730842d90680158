/** What the platform is scored for, 1 to 5 each. */
export type PlatformScore = 'responseSpeed' | 'serviceQuality' | 'afterSale' | 'priceTransparency'

/** What a family says about an order. A mall review has `star`, a service review the rest. */
export interface ReviewBody extends Partial<Record<PlatformScore, number>> {
  reviewType: 'service' | 'mall'
  orderId: number
  tags: string[]
  content: string
  /** The addresses of the pictures. */
  images: string[]
  isAnonymous: boolean
  star?: number
  /** Of which goods a mall review speaks. */
  productId?: number

  caregiverStar?: number
  caregiverTags?: string[]
  caregiverContent?: string
  caregiverImages?: string[]
  caregiverAnonymous?: boolean
  platformStar?: number
  platformContent?: string
}

/** Goods of an order, as a review names them. */
export type ReviewedGoods = { id: number; name: string }

/** A review as the backend gives it back. */
export interface OrderReview {
  id: number
  order_id: number
  star: number
  tags: string[]
  content: string
  images: string[]
  is_anonymous: boolean
  user_name: string
  created_at: string
  /** Whether the platform has taken the review off: the order counts as reviewed all the same. */
  is_hidden: boolean

  caregiver_star?: number
  caregiver_tags?: string[]
  caregiver_content?: string
  caregiver_images?: string[]
  caregiver_anonymous?: boolean
  platform_star?: number
  platform_content?: string

  /** The platform's answer. */
  reply?: string
  append_content?: string
  append_images?: string[]
}
