import type { MemberSummary } from '@/family/account/member/member-requests'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { serviceOrders } from '../orders/order-record'
import { countUnreviewed } from '../orders/reviews'

/** The highest first; `from` counts completed orders. */
const LEVELS = [
  { key: 'gold', name: '金卡会员', from: 10, benefit: '专属客服，优先安排熟悉的护理员' },
  { key: 'silver', name: '银卡会员', from: 3, benefit: '高峰时段优先派单' },
  { key: 'normal', name: '普通会员', from: 0, benefit: '持证护理员上门，全程录音留证' },
] as const

const doneBy = (db: Db, accountId: number) =>
  db(serviceOrders).count({ accountId, status: 'completed' })

export function memberLevelOf(db: Db, accountId: number) {
  const doneOrders = doneBy(db, accountId)
  return LEVELS.find(({ from }) => doneOrders >= from)!
}

/** Level and points follow from the orders and their reviews: nothing is kept. */
export const membership: Area = {
  name: 'membership',
  routes(api) {
    api.get('/api/v1/family/member', 'family', ({ db, caller }): MemberSummary => {
      const doneOrders = doneBy(db, caller.id)
      const reviewed = doneOrders - countUnreviewed(db, caller.id)
      const { key, name } = memberLevelOf(db, caller.id)
      return {
        level: { key, name },
        doneOrders,
        points: 10 * doneOrders + 5 * reviewed,
        benefits: [...LEVELS]
          .reverse()
          .map(({ from, benefit }) => ({ text: benefit, unlocked: doneOrders >= from })),
      }
    })
  },
}
