import type { ProductReviews } from '@/mall/product/mall-product'
import { maskedName } from '../core/masks'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { orderReviews, type Review } from '../orders/review-record'

const levelOf = ({ star }: Review) => (star >= 4 ? 'good' : star === 3 ? 'mid' : 'bad')

/** The name above a review. Anybody reads it, so it shows its first sign only. */
const shownName = ({ is_anonymous, user_name }: Review) =>
  is_anonymous ? '匿名用户' : maskedName(user_name)

export const goodsReviews: Area = {
  name: 'goods-reviews',
  routes(api) {
    api.get('/api/v1/reviews/product/:id', 'public', ({ db, params, query }): ProductReviews => {
      const level = query.get('level') || 'all'
      const where = { review_type: 'mall', review_status: 'approved' } as const
      // One of several goods, as they were once written, does not say of which it speaks.
      const isShown = ({ is_hidden, product_ids = [] }: Review) =>
        !is_hidden && product_ids.length > 0 && product_ids.every((id) => id === Number(params.id))
      const { list } = db(orderReviews).page({
        where,
        fits: (review) => isShown(review) && (level === 'all' || levelOf(review) === level),
        order: (a, b) => Number(!!b.is_top) - Number(!!a.is_top),
        limit: 20,
      })
      const total = db(orderReviews).count(where, isShown)
      const stars = db(orderReviews).sum(({ star }) => star, where, isShown)
      return {
        list: list.map((review) => ({
          ...pick(review, ['id', 'star', 'content', 'created_at']),
          user_name: shownName(review),
        })),
        stats: {
          total,
          avg_star: total && Math.round((stars / total) * 10) / 10,
          good_count: db(orderReviews).count(where, (it) => isShown(it) && levelOf(it) === 'good'),
        },
      }
    })
  },
}
