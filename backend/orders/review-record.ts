import type { OrderReview, PlatformScore } from '@/domain/orders/order-review'
import { collection, type Db, type Row } from '../core/store'

type Repeated = 'caregiver_tags' | 'caregiver_content' | 'caregiver_images' | 'caregiver_anonymous'

/** What a family said about an order. */
export interface Review extends Row, Omit<OrderReview, 'id' | 'is_hidden' | Repeated> {
  accountId: number
  /** Whom it is about. */
  caregiver_id?: number
  review_type: 'service' | 'mall'
  order_no: string
  /** A mall review shows on each product of its order. */
  product_ids?: number[]
  city_id?: number
  /** Only an approved one reaches the caregiver and her score. */
  review_status: 'approved' | 'pending' | 'rejected'
  /** What it has added to that score. */
  points?: number
  is_top?: boolean
  is_hidden?: boolean
  scores?: Record<PlatformScore, number>
}

export const orderReviews = collection<Review>('order_reviews', [
  'accountId',
  'order_id',
  'caregiver_id',
  'review_type',
  ['review_type', 'city_id'],
])

export const reviewsOfCaregiver = (db: Db, caregiver_id: number) =>
  db(orderReviews).list({ caregiver_id, review_status: 'approved' }, ({ is_hidden }) => !is_hidden)
