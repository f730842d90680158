import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'

/** What a family said about an order. */
interface OrderReview extends Row {
  accountId: number
  order_id: number
  review_type: 'service' | 'mall'
  /** Taken off by the platform: the order counts as reviewed all the same. */
  is_hidden?: boolean
}

const orderReviews = collection<OrderReview>('order_reviews')

export const reviews: Area = {
  name: 'reviews',
  routes(api) {
    api.get('/api/v1/reviews/my', 'family', ({ db, caller, query }) => {
      const type = query.get('type')
      const own = db(orderReviews).list(
        ({ accountId, review_type }) => accountId === caller.id && (!type || review_type === type),
      )
      return {
        list: own
          .filter(({ is_hidden }) => !is_hidden)
          .map(({ accountId: _, ...review }) => review),
        hiddenOrderIds: own.flatMap(({ is_hidden, order_id }) => (is_hidden ? order_id : [])),
      }
    })
  },
}
