import { Refusal } from '../core/answer'
import { textField } from '../core/body'
import { cents, yuan } from '../core/money'
import type { Area } from '../core/platform'
import { fileRefund, refundOf } from '../payments/refunds'
import { familyOrder } from './family-order'
import { moveOrder } from './order-moves'

/** What families ask back of an order that is being served or done; finance decides. */
export const refundRequests: Area = {
  name: 'refund-requests',
  routes(api) {
    api.post('/api/v1/orders/:id/refund-request', 'family', (call) => {
      const { db, caller, now, body } = call
      const order = familyOrder(call)
      const reason = textField(body, 'reason').trim()
      const moved = moveOrder(db, order, 'askForRefund', { now, by: caller.id })
      if (moved) fileRefund(db, moved, { reason, now })
      return { ok: true }
    })

    api.post('/api/v1/orders/:id/refund-confirm', 'family', (call) => {
      const { db, caller, now } = call
      const order = familyOrder(call)
      const undone = order.items_snapshot.filter(({ completed }) => completed === false)
      const amount = yuan(undone.reduce((sum, { finalPrice = 0 }) => sum + cents(finalPrice), 0))
      if (amount === 0) throw new Refusal(409, 'NOTHING_UNDONE', '本单没有未完成的项目')
      if (refundOf(db, order)) return { ok: true }
      moveOrder(db, order, 'refundUndone', { now, by: caller.id })
      const reasons = undone.map(({ name, incompleteReason }) => `${name}：${incompleteReason}`)
      fileRefund(db, order, { amount, type: 'incomplete_items', reason: reasons.join('；'), now })
      return { ok: true }
    })
  },
}
