import { usePageLink } from '@/console/shell'
import { apiErrorText } from '@/core/api/api'
import { showActions } from '@/core/dialogs/dialog-bus'
import { safeToast } from '@/core/toast/toast'
import { type Affected, ordersAhead } from './order-requests'
import type { OrdersAhead } from './order-types'

type Stop = Affected & {
  title: string
  /**
   * Words the question around what is known of the orders ahead: "" when there are none. Without
   * words nothing is asked.
   */
  text: (ahead: string) => string | undefined | false
  /** The button that goes on. Without it the stop is refused: the dialog only says why. */
  yes?: string
}

/**
 * Asks whoever stops what families can buy, or whoever brings it: says how many paid orders are
 * ahead, and leads to them. Gives whether to go on.
 */
export function useStopQuestion() {
  const pageLink = usePageLink()
  return async ({ title, text, yes, ...affected }: Stop): Promise<boolean> => {
    let ahead: OrdersAhead
    try {
      ahead = await ordersAhead(affected)
    } catch (error) {
      safeToast('error', apiErrorText(error))
      return false
    }
    const content = text(aheadText(ahead))
    if (!content) return true
    const orders =
      ahead.count > 0 ? pageLink('/admin/orders', { ...affected, status: 'ahead' }) : undefined
    return new Promise((resolve) => {
      const stay = (then?: () => void) => () => {
        resolve(false)
        then?.()
      }
      showActions(title, content, [
        { text: yes ? '取消' : '知道了', style: 'cancel', onPress: stay() },
        ...(orders ? [{ text: '查看订单', onPress: stay(orders.onPress) }] : []),
        ...(yes
          ? [{ text: yes, style: 'destructive' as const, onPress: () => resolve(true) }]
          : []),
      ])
    })
  }
}

function aheadText({ count, unaccepted }: OrdersAhead) {
  if (count === 0) return ''
  const waiting = unaccepted > 0 ? `，其中 ${unaccepted} 笔尚无护理员接单` : ''
  return `还有 ${count} 笔已付款、尚未开始的订单${waiting}`
}
