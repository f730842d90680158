import dayjs from 'dayjs'
import { safeNumber } from '@/core/format/safe'

/** What a paying screen tells the result of its payment. */
export interface PayResultParams {
  orderId?: number | string
  /** The number of the payment or of the mall's order. */
  orderNo?: string
  amount?: number | string
  /** "wx" or "alipay" from an order of a service, "wechat" or "alipay" from the mall. */
  method?: string
  /** ISO time. */
  paidAt?: string
  orderType?: 'service' | 'mall'
  status?: 'success' | 'fail'
  /** No money has moved. Links carry it as text. */
  payMock?: boolean | string
}

const CHANNELS = new Map<unknown, string>([
  ['wx', '微信支付'],
  ['alipay', '支付宝支付'],
])

/** The result as the screen shows it. A link may hold anything: nothing of it can fail. */
export function readPayResult(params: Partial<Record<keyof PayResultParams, unknown>>) {
  const isMall = params.orderType === 'mall'
  const isPaid = params.status !== 'fail'
  const isMock = params.payMock === true || params.payMock === 'true' || params.payMock === '1'
  const channel = CHANNELS.get(params.method) ?? '在线支付'
  const paid = isMall ? '订单已支付，我们将尽快为您发货' : '订单已支付，正在为您安排服务'
  const orderId = textOf(params.orderId)
  return {
    ...{ isMall, isPaid, orderId },
    title: isPaid ? '支付成功' : '支付未完成',
    subtitle: isPaid ? paid : '您可以返回订单重新发起支付',
    isMockPaid: isPaid && isMock,
    amount: `¥${money(params.amount)}`,
    orderNo: textOf(params.orderNo) || orderId || '—',
    channel: isMock ? `${channel}（模拟）` : channel,
    paidAt: time(textOf(params.paidAt)),
  }
}

const textOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

const money = (amount: unknown) =>
  safeNumber(amount).toLocaleString('zh-CN', {
    ...{ minimumFractionDigits: 2, maximumFractionDigits: 2 },
  })

// Engines read other texts each in their own way.
const ISO_TIME = /^\d{4}-\d\d-\d\d(?:[T ]|$)/

function time(text: string): string {
  const date = dayjs(ISO_TIME.test(text) ? text.replace(' ', 'T') : Number.NaN)
  return date.isValid() ? date.format('YYYY-MM-DD HH:mm:ss') : text || '—'
}
