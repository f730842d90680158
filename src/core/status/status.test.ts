import type { OrderStatus } from './order-status'
import { getOrderStatusInfo, ORDER_STATUS_FILTERS } from './status'

test.each<
  [{ status: OrderStatus; session_id?: number; provider_address?: string }, string | undefined]
>([
  [{ status: 'completed' }, '已完成'],
  [{ status: 'completed', session_id: 9 }, '活动结束'],
  [{ status: 'completed', session_id: 0 }, '已完成'],
  [{ status: 'refunded', session_id: 9 }, '已退款'],
  [{ status: 'booked', session_id: 9 }, '待接单'],
  [{ status: 'booked' }, undefined],
  [{ status: 'pending_visit', provider_address: '书院西街66号' }, '待到院'],
  [{ status: 'constructor' as OrderStatus }, undefined],
])('%p shows %p', (order, text) => {
  expect(getOrderStatusInfo(order)?.text).toBe(text)
})

test('order lists filter by every status, in the order of an order’s life', () => {
  expect(ORDER_STATUS_FILTERS.map(({ label }) => label).join(' ')).toBe(
    '全部 待支付 已支付 待接单 待上门 待服务 服务中 已完成 已取消 退款中 已退款',
  )
})
