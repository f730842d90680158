import { isGone } from '../auth/deleted-accounts'
import { cityIdOf } from '../caregiver/standing'
import { type Account, accounts } from '../core/auth'
import { DAY, localDate } from '../core/clock'
import type { Granted } from '../core/guard'
import type { Db } from '../core/store'
import { seesRefund } from '../finance/sums'
import { orderReviews, type Review } from '../orders/review-record'
import { type RefundRecord, refunds } from '../payments/refunds'
import { cityOfFamily } from '../users/family-city'

export const FIGURE_READERS = {
  codes: ['order.view', 'finance.view', 'qc.view', 'quality.view', 'mall.view'],
} as const

/** What the figures are counted with. A handler's call is one. */
export type Counting = Pick<Granted, 'cities' | 'may'> & { db: Db; now: number }

/** The last days up to today, the oldest first. */
export const lastDays = (now: number, length: number) =>
  Array.from({ length }, (_, at) => localDate(now - (length - 1 - at) * DAY))

/** Who has registered on a day, in a month or in a year. */
export function newcomersIn({ db, cities, now }: Counting, period: string) {
  const isNew = (account: Account) =>
    !!account.createdAt && localDate(account.createdAt).startsWith(period) && !isGone(account, now)
  return {
    newUsers: db(accounts).count(
      { role: 'family' },
      (one) => isNew(one) && cities.has(cityOfFamily(db, one.id).city_id),
    ),
    newCaregivers: db(accounts).count(
      { role: 'caregiver' },
      (one) => isNew(one) && cities.has(cityIdOf(db, one.id)),
    ),
  }
}

/** The refunds for services, whose sales these figures count. Those of goods are with the mall's. */
export const refundsOf = ({ db, cities }: Counting, fits: (refund: RefundRecord) => boolean) =>
  db(refunds)
    .list(fits)
    .filter((refund) => refund.order_id !== undefined && seesRefund(db, cities, refund))

/**
 * The stars of the services' reviews, as `starOf` reads them, and their mean. What the platform has
 * taken off does not count.
 */
export function starsOf(
  { db, cities }: Counting,
  starOf: (review: Review) => number | null | undefined,
  period = '',
) {
  const stars: number[] = []
  db(orderReviews).count({ review_type: 'service', city_id: cities.where }, (review) => {
    const star = starOf(review)
    const isShown = !review.is_hidden && review.review_status !== 'rejected'
    return isShown && !!star && review.created_at.startsWith(period) && !!stars.push(star)
  })
  const sum = stars.reduce((total, star) => total + star, 0)
  return { stars, average: stars.length > 0 ? Math.round((100 * sum) / stars.length) / 100 : 0 }
}
