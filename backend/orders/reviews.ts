import type { OrderReview, PlatformScore } from '@/domain/orders/order-review'
import { scoreReview } from '../caregiver/behavior-score'
import { Refusal } from '../core/answer'
import type { Account } from '../core/auth'
import type { Fields } from '../core/body'
import { localTime } from '../core/clock'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { holds } from '../core/repeats'
import { collection, type Db, type Row } from '../core/store'
import { fileAddress, picturesOf } from '../files/stored-files'
import { familyOrder } from './family-order'
import { moveOrder } from './order-moves'
import { tellOfReview } from './order-notices'
import { serviceOrders } from './order-record'

type Repeated = 'caregiver_tags' | 'caregiver_content' | 'caregiver_images' | 'caregiver_anonymous'

/** What a family said about an order. */
interface Review extends Row, Omit<OrderReview, 'id' | 'is_hidden' | Repeated> {
  accountId: number
  /** Whom it is about. */
  caregiver_id?: number
  review_type: 'service' | 'mall'
  is_hidden?: boolean
  scores?: Record<PlatformScore, number>
}

const orderReviews = collection<Review>('order_reviews', ['accountId', 'order_id', 'caregiver_id'])

const SCORES: PlatformScore[] = [
  'responseSpeed',
  'serviceQuality',
  'afterSale',
  'priceTransparency',
]

type Asked = Parameters<typeof fileAddress>[0]

export const reviews: Area = {
  name: 'reviews',
  routes(api) {
    api.get('/api/v1/reviews/my', 'family', ({ db, caller, query, ...asked }) => {
      const type = query.get('type')
      const own = db(orderReviews).list(
        { accountId: caller.id },
        ({ review_type }) => !type || review_type === type,
      )
      return {
        list: own.filter(({ is_hidden }) => !is_hidden).map((review) => forFamily(review, asked)),
        hiddenOrderIds: own.flatMap(({ is_hidden, order_id }) => (is_hidden ? order_id : [])),
      }
    })

    api.get('/api/v1/reviews/order', 'family', (call) => {
      const { db, caller, query } = call
      const order_id = Number(query.get('orderId'))
      const review_type = query.get('type') === 'service' ? 'service' : 'mall'
      if (review_type === 'service') familyOrder({ ...call, params: { id: String(order_id) } })
      const found = db(orderReviews).find({ accountId: caller.id, review_type, order_id })
      return { review: found ? forFamily(found, call) : null }
    })

    api.post('/api/v1/reviews', 'family', (call) => {
      const { db, caller, now, body } = call
      if (body.reviewType !== 'service') throw new Refusal(404, 'NOT_FOUND', '订单不存在')
      const order = familyOrder({ ...call, params: { id: String(body.orderId) } })
      const review = reviewOf(db, caller, body)
      const first = db(orderReviews).find({ review_type: 'service', order_id: order.id })
      if (first) {
        if (holds(first, review)) return { ok: true, id: first.id }
        throw new Refusal(409, 'REVIEWED', '该订单已评价，不能重复提交')
      }
      moveOrder(db, order, 'review', { now, by: caller.id })
      scoreReview(db, order, review.star, now)
      const { id } = db(orderReviews).insert({
        ...review,
        accountId: caller.id,
        caregiver_id: order.caregiver_id,
        review_type: 'service',
        order_id: order.id,
        user_name: caller.profile.nickname || caller.profile.realName || '',
        created_at: localTime(now),
      })
      tellOfReview(db, order, review, now)
      return { ok: true, id }
    })
  },
  seedsAfter: ['orders'],
  seed(db) {
    const order = db(serviceOrders).find({ status: 'completed' })
    if (!order?.signature) return
    const review = db(orderReviews).insert({
      accountId: order.accountId,
      caregiver_id: order.caregiver_id,
      review_type: 'service',
      order_id: order.id,
      star: 5,
      caregiver_star: 5,
      tags: ['服务专业', '准时上门'],
      content: '王姐全程推着轮椅陪我爸挂号、取药，还把医生的嘱咐都记下来发给了我，很安心。',
      images: [],
      is_anonymous: false,
      user_name: '晓雯',
      scores: { responseSpeed: 5, serviceQuality: 5, afterSale: 4, priceTransparency: 5 },
      platform_star: 5,
      platform_content: '',
      created_at: order.signature.signedAt,
      reply: '感谢您的信任，祝林叔叔早日康复！',
    })
    tellOfReview(db, order, review, Date.parse(review.created_at))
    scoreReview(db, order, review.star, Date.parse(review.created_at))
  },
}

function reviewOf(db: Db, caller: Account, body: Fields) {
  const text = (name: string) => {
    const value = typeof body[name] === 'string' ? (body[name] as string) : ''
    if (value.length > 500) throw new Refusal(400, 'TOO_LONG', '评价文字不能超过500字')
    return value
  }
  const star = starOf(body.caregiverStar, '请先对护工服务进行星级评分')
  const scores = Object.fromEntries(
    SCORES.map((name) => [name, starOf(body[name], '请完成平台服务的分项星级评分')]),
  ) as Record<PlatformScore, number>
  const total = SCORES.reduce((sum, name) => sum + scores[name], 0)
  return {
    star,
    caregiver_star: star,
    tags: (Array.isArray(body.tags) ? body.tags : []).slice(0, 10).map(String),
    content: text('content'),
    images: picturesOf(db, caller, body.images, 6),
    is_anonymous: body.isAnonymous === true,
    scores,
    platform_star: Math.round(total / SCORES.length),
    platform_content: text('platformContent'),
  }
}

function starOf(value: unknown, missing: string): number {
  const star = Number(value)
  if (Number.isInteger(star) && star >= 1 && star <= 5) return star
  throw new Refusal(400, 'STAR_MISSING', missing)
}

function forFamily(review: Review, asked: Asked): OrderReview {
  const images = review.images.map((file) => fileAddress(asked, file))
  return {
    ...pick(review, [
      'id',
      'order_id',
      'star',
      'tags',
      'content',
      'is_anonymous',
      'user_name',
      'created_at',
      'caregiver_star',
      'platform_star',
      'platform_content',
      'reply',
      'append_content',
      'append_images',
    ]),
    images,
    is_hidden: review.is_hidden ?? false,
    ...(review.caregiver_star && {
      caregiver_tags: review.tags,
      caregiver_content: review.content,
      caregiver_images: images,
      caregiver_anonymous: review.is_anonymous,
    }),
  }
}

export const reviewOfOrder = (db: Db, order_id: number) =>
  db(orderReviews).find({ review_type: 'service', order_id })

export const reviewsOfCaregiver = (db: Db, caregiver_id: number) =>
  db(orderReviews).list({ caregiver_id }, ({ is_hidden }) => !is_hidden)

/** How many completed orders the family has not said anything on yet. */
export const countUnreviewed = (db: Db, accountId: number) =>
  db(serviceOrders).count(
    { accountId, status: 'completed' },
    ({ id }) => db(orderReviews).count({ review_type: 'service', order_id: id }) === 0,
  )
