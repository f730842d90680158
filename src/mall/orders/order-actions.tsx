import { View } from 'react-native'
import { inChina } from '@/core/format/china-time'
import { fmtYuan, momentOf } from '@/core/format/format'
import { MINUTES_OF_GOODS } from '@/core/limits'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { Text } from '@/core/ui/text'
import { useCart } from '@/family/booking/cart/cart-context'
import { ServiceEntry } from '@/support/service-entry'
import type { MallOrder } from '../mall-order'
import { actOnOrder, type MallOrderAction } from './order-requests'

/** What becomes of an order by itself, or of its money. */
export function whatComes(order: MallOrder) {
  const { status, created_at, total_amount, awaits_return } = order
  if (status === 'pending_payment') {
    const end = inChina(momentOf(created_at)).add(MINUTES_OF_GOODS, 'minute')
    return `请在 ${end.format('HH:mm')} 前支付，逾期订单将自动取消`
  }
  if (status === 'refunding') {
    return `平台将在24小时内处理，通过后 ${fmtYuan(total_amount)} 原路退回`
  }
  const returned = status === 'refunded' ? total_amount : order.returned_amount
  if (!returned) return undefined
  const goods = awaits_return ? '，已发出的商品请联系客服安排退回' : ''
  return `${fmtYuan(returned)} 已原路退回${goods}`
}

export const REBUY_QUESTION = '将该订单商品重新加入购物车？'

/** Gives the buttons that the list and the detail have in common. */
export function useOrderButtons(order: MallOrder) {
  const router = useSafeRouter()
  const { refreshCartCount } = useCart()
  const action = useAction(
    async ({ name }: { name: MallOrderAction; text: string }) => {
      await actOnOrder(order.id, name)
      if (name === 'rebuy') void refreshCartCount()
    },
    { confirm: ({ text }) => ({ title: '确认操作', text, yes: '确认' }), failed: '操作失败' },
  )
  const act = (name: MallOrderAction, text: string) => action.run({ name, text })
  const button = (label: string, name: MallOrderAction, text: string) => ({
    label,
    busy: action.input?.name === name,
    onPress: () => void act(name, text),
  })

  return {
    act,
    cancel: button('取消订单', 'cancel', '取消后订单关闭并回滚预占库存'),
    refund: button('申请退款', 'refund', '仅退款，提交后平台将在24小时内处理'),
    giveBack: button('申请退款退货', 'refund', '退款退货，提交后平台将在24小时内处理'),
    confirm: button('确认收货', 'confirm', '确认已收到商品？'),
    rebuy: button('再次购买', 'rebuy', REBUY_QUESTION),
    remove: button('删除订单', 'delete', '删除后订单将从列表移除，是否继续？'),
    review: (readOnly: boolean) => ({
      label: readOnly ? '查看评价' : '去评价',
      onPress: () =>
        router.push('/review-edit', {
          type: 'mall',
          orderId: order.id,
          orderNo: order.order_no,
          readOnly,
          itemName: order.items_snapshot[0]?.name ?? '',
        }),
    }),
  }
}

/**
 * Leads to customer service. The small one looks like the quiet buttons beside it, and has no details
 * below it.
 */
export function SupportButton({ order, small }: { order: MallOrder; small?: boolean }) {
  return (
    <ServiceEntry
      role="family"
      label="联系客服"
      contextTitle={`商品订单 ${order.order_no}`}
      prefill={`我想咨询商品订单 ${order.order_no} 的相关问题`}
      convScene="order"
      serviceItem={small ? undefined : order.items_snapshot[0]}
      className="justify-center"
    >
      <View
        className={`items-center justify-center rounded-full border border-edge bg-surface px-4 ${small ? 'h-9' : 'h-12'}`}
      >
        <Text className="font-semibold">联系客服</Text>
      </View>
    </ServiceEntry>
  )
}
