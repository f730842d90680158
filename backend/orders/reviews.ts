import { MOST_REVIEW_CHARACTERS, MOST_REVIEW_PHOTOS } from '@/core/limits'
import type { OrderReview, PlatformScore } from '@/domain/orders/order-review'
import { scoreReview } from '../caregiver/behavior-score'
import { inboxItems, leaveInInbox } from '../console/inbox'
import { Refusal } from '../core/answer'
import type { Account } from '../core/auth'
import type { Fields } from '../core/body'
import { localTime } from '../core/clock'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { saysAll } from '../core/repeats'
import type { Db } from '../core/store'
import { fileAddress, picturesOf } from '../files/stored-files'
import { type MallOrderRecord, ownMallOrder } from '../mall/order-record'
import { familyOrder } from './family-order'
import { moveOrder } from './order-moves'
import { tellOfReview } from './order-notices'
import { type OrderRecord, serviceOrders } from './order-record'
import { orderReviews, type Review } from './review-record'

/** A review with one of these waits for headquarters. */
const SENSITIVE_WORDS = ['骗子', '黑心', '虐待', '滚蛋', '加微信', '私下交易', '刷单']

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
        list: own.filter((review) => !isTakenOff(review)).map((review) => forFamily(review, asked)),
        hiddenOrderIds: own.filter(isTakenOff).map(({ order_id }) => order_id),
      }
    })

    api.get('/api/v1/reviews/order', 'family', (call) => {
      const { db, caller, query } = call
      const order_id = Number(query.get('orderId'))
      const review_type = query.get('type') === 'service' ? 'service' : 'mall'
      if (review_type === 'service') familyOrder({ ...call, params: { id: String(order_id) } })
      const found = db(orderReviews).find({ accountId: caller.id, review_type, order_id })
      return {
        review: found ? forFamily(found, call) : null,
        goods: review_type === 'mall' ? goodsIn(ownMallOrder(db, caller.id, order_id), found) : [],
      }
    })

    api.post('/api/v1/reviews', 'family', (call) => {
      const { db, caller, now, body } = call
      if (body.reviewType !== 'service') return reviewGoods(db, caller, body, now)
      const order = familyOrder({ ...call, params: { id: String(body.orderId) } })
      const review = reviewOf(db, caller, body)
      const repeated = repeatOf(db, 'service', order.id, review)
      if (repeated) return repeated
      moveOrder(db, order, 'review', { now, by: caller.id })
      const kept = keepReview(db, order, { ...review, user_name: nameOf(caller) }, now)
      tellModerators(db, kept, now)
      return { ok: true, id: kept.id }
    })
  },
  seedsAfter: ['orders'],
  seed(db) {
    const order = db(serviceOrders).find({ status: 'completed' })
    if (!order?.signature) return
    const said = {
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
      reply: '感谢您的信任，祝林叔叔早日康复！',
    }
    keepReview(db, order, said, Date.parse(order.signature.signedAt))
  },
}

const nameOf = ({ profile }: Account) => profile.nickname || profile.realName || ''

/**
 * The answer where an order has its review already: the same again is answered as the first,
 * another is refused.
 */
function repeatOf(db: Db, review_type: Review['review_type'], order_id: number, said: object) {
  const first = db(orderReviews).find({ review_type, order_id })
  if (!first) return undefined
  if (saysAll(first, said)) return { ok: true, id: first.id }
  throw new Refusal(409, 'REVIEWED', '该订单已评价，不能重复提交')
}

function reviewGoods(db: Db, caller: Account, body: Fields, now: number) {
  const order = ownMallOrder(db, caller.id, body.orderId)
  if (order.status !== 'completed') throw new Refusal(409, 'NOT_COMPLETED', '确认收货后才能评价')
  // An app that does not ask yet speaks of the whole order.
  const about = goodsIn(order).filter(({ id }) =>
    [id, undefined].includes(body.productId as number),
  )
  if (about.length === 0) throw new Refusal(400, 'NO_GOODS', '请选择要评价的商品')
  const review = {
    star: starOf(body.star, '请先进行星级评分'),
    ...wordsOf(db, caller, body),
    product_ids: about.map(({ id }) => id),
  }
  const repeated = repeatOf(db, 'mall', order.id, review)
  if (repeated) return repeated
  const kept = keepMallReview(db, order, { ...review, user_name: nameOf(caller) }, now)
  tellModerators(db, kept, now)
  return { ok: true, id: kept.id }
}

type Said = ReturnType<typeof wordsOf> & Pick<Review, 'star' | 'user_name'> & Partial<Review>

export function keepReview(db: Db, order: OrderRecord, said: Said, now: number) {
  return keep(db, order, { ...said, caregiver_id: order.caregiver_id }, 'service', now)
}

export const keepMallReview = (
  db: Db,
  order: MallOrderRecord,
  said: Said & Required<Pick<Review, 'product_ids'>>,
  now: number,
) => keep(db, order, said, 'mall', now)

/** The goods of an order that a review can be about, or those that a written one is about. */
const goodsIn = ({ items_snapshot }: MallOrderRecord, review?: Review) =>
  [...new Map(items_snapshot.map(({ productId: id, name }) => [id, { id, name }])).values()].filter(
    ({ id }) => review?.product_ids?.includes(id) ?? true,
  )

/** Stores a review. It counts at once, unless it has to be held. */
function keep(
  db: Db,
  order: Pick<Review, 'id' | 'accountId' | 'order_no' | 'city_id'>,
  said: Said,
  review_type: Review['review_type'],
  now: number,
) {
  const words = [said.content, said.platform_content, ...said.tags].join('|').replace(/\s/g, '')
  const review = db(orderReviews).insert({
    ...said,
    ...pick(order, ['accountId', 'order_no', 'city_id']),
    review_type,
    review_status: 'pending',
    order_id: order.id,
    created_at: localTime(now),
  })
  return SENSITIVE_WORDS.some((word) => words.includes(word))
    ? review
    : approveReview(db, review, now)
}

/** Approves a review: from now on it counts, and its caregiver hears of it. */
export function approveReview(db: Db, review: Review, now: number) {
  const order = reviewedOrder(db, review)
  if (order && !review.is_hidden) tellOfReview(db, order, review, now)
  const points = order && scoreReview(db, order, review, now)
  return db(orderReviews).update(review.id, { review_status: 'approved', points })
}

export const reviewedOrder = (db: Db, { review_type, order_id }: Review) =>
  review_type === 'service' ? db(serviceOrders).get(order_id) : undefined

export const reviewSummary = ({ order_no, content }: Review) =>
  `订单 ${order_no}：${content.trim().slice(0, 40) || '未填写评语'}`

/** Takes back what staff were told of a review: it would lead them nowhere. */
export function untellModerators(db: Db, { id: sourceId }: Review) {
  const isAbout = (item: { sourceId?: number }) => item.sourceId === sourceId
  for (const { id } of db(inboxItems).list({ boardKey: 'review' }, isAbout)) {
    db(inboxItems).remove(id)
  }
}

/** Tells staff of a review. One that is held needs no notice: it waits in their inbox by itself. */
export function tellModerators(db: Db, review: Review, now: number) {
  const { id: sourceId, city_id, star, review_status } = review
  if (review_status === 'pending') return
  const title = `收到新的 ${star} 星评价`
  const summary = reviewSummary(review)
  // An order of the mall has an id of its own.
  const orderId = reviewedOrder(db, review)?.id
  leaveInInbox(
    { db, now },
    {
      kind: 'notice',
      boardKey: 'review',
      about: 'review',
      title,
      summary,
      city_id,
      orderId,
      sourceId,
    },
  )
}

const isTakenOff = ({ is_hidden, review_status }: Review) =>
  is_hidden === true || review_status === 'rejected'

function textOf(value: unknown) {
  const text = typeof value === 'string' ? value : ''
  if (text.length > MOST_REVIEW_CHARACTERS) {
    throw new Refusal(400, 'TOO_LONG', `评价文字不能超过${MOST_REVIEW_CHARACTERS}字`)
  }
  return text
}

const wordsOf = (db: Db, caller: Account, body: Fields) => ({
  tags: (Array.isArray(body.tags) ? body.tags : []).slice(0, 10).map(String),
  content: textOf(body.content),
  images: picturesOf(db, caller, body.images, MOST_REVIEW_PHOTOS),
  is_anonymous: body.isAnonymous === true,
})

function reviewOf(db: Db, caller: Account, body: Fields) {
  const star = starOf(body.caregiverStar, '请先对护工服务进行星级评分')
  const scores = Object.fromEntries(
    SCORES.map((name) => [name, starOf(body[name], '请完成平台服务的分项星级评分')]),
  ) as Record<PlatformScore, number>
  const total = SCORES.reduce((sum, name) => sum + scores[name], 0)
  return {
    star,
    caregiver_star: star,
    ...wordsOf(db, caller, body),
    scores,
    platform_star: Math.round(total / SCORES.length),
    platform_content: textOf(body.platformContent),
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
    is_hidden: isTakenOff(review),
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

/** How many completed orders the family has not said anything on yet. */
export const countUnreviewed = (db: Db, accountId: number) =>
  db(serviceOrders).count(
    { accountId, status: 'completed' },
    ({ id }) => db(orderReviews).count({ review_type: 'service', order_id: id }) === 0,
  )
