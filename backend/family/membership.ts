import type { MemberSummary } from '@/family/account/member/member-requests'
import type { Area } from '../core/platform'
import { serviceOrders } from '../orders/order-record'
import { countUnreviewed } from '../orders/reviews'

/** The highest first; `from` counts completed orders. */
const LEVELS = [
  { key: 'gold', name: '金卡会员', from: 10, benefit: '专属客服，优先安排熟悉的护理员' },
  { key: 'silver', name: '银卡会员', from: 3, benefit: '高峰时段优先派单' },
  { key: 'normal', name: '普通会员', from: 0, benefit: '持证护理员上门，全程录音留证' },
] as const

/** Level and points follow from the orders and their reviews: nothing is kept. */
export const membership: Area = {
  name: 'membership',
  routes(api) {
    api.get('/api/v1/family/member', 'family', ({ db, caller }): MemberSummary => {
      const doneOrders = db(serviceOrders).count({ accountId: caller.id, status: 'completed' })
      const reviewed = doneOrders - countUnreviewed(db, caller.id)
      const { key, name } = LEVELS.find(({ from }) => doneOrders >= from)!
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
