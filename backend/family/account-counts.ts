import type { Account } from '../core/auth'
import type { Db } from '../core/store'
import { usableCoupons } from '../coupons/coupons'
import { countUnreviewed } from '../orders/reviews'

/** What waits for a family, for its menus. */
export const accountCounts = (db: Db, { id }: Account, now: number) => ({
  couponCount: usableCoupons(db, id, now).length,
  pendingReviewCount: countUnreviewed(db, id),
})
