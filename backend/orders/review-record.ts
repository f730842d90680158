import type { PlatformScore } from '@/domain/orders/order-review'
import { collection, type Db, type Row } from '../core/store'

/** What a family said about an order. */
export interface Review extends Row {
  accountId: number
  order_id: number
  /** The caregiver whom the review is about. */
  caregiver_id?: number
  review_type: 'service' | 'mall'
  order_no: string
  /** The goods that a mall review is about. */
  product_ids?: number[]
  city_id?: number
  created_at: string

  star: number
  tags: string[]
  content: string
  images: string[]
  is_anonymous: boolean
  user_name: string
  caregiver_star?: number
  platform_star?: number
  platform_content?: string
  scores?: Record<PlatformScore, number>
  append_content?: string
  append_images?: string[]
  /** The platform's answer. */
  reply?: string

  /** Only an approved review reaches the caregiver and her score. */
  review_status: 'approved' | 'pending' | 'rejected'
  /** What it has added to that score. */
  points?: number
  is_top?: boolean
  is_hidden?: boolean
}

export const orderReviews = collection<Review>('order_reviews', [
  'accountId',
  'order_id',
  'caregiver_id',
  'review_type',
  'review_status',
  ['review_type', 'city_id'],
])

export const reviewsOfCaregiver = (db: Db, caregiver_id: number) =>
  db(orderReviews).list({ caregiver_id, review_status: 'approved' }, ({ is_hidden }) => !is_hidden)
