import { isOver } from '@/core/status/order-status'
import type { Account } from '../core/auth'
import type { Db } from '../core/store'
import { usableCoupons } from '../coupons/coupons'
import { serviceOrders } from '../orders/order-record'
import { countUnreviewed } from '../orders/reviews'
import { elders } from './elders'

/** What a family has and what waits for it, for its menus. */
export const accountCounts = (db: Db, { id }: Account, now: number) => ({
  activeOrderCount: db(serviceOrders).count({ accountId: id }, (order) => !isOver(order)),
  elderCount: db(elders).count({ accountId: id }),
  couponCount: usableCoupons(db, id, now).length,
  pendingReviewCount: countUnreviewed(db, id),
})
