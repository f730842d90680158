/** What pays for an order; the pay screens call WeChat "wx". */
export type PayChannel = 'wechat' | 'alipay'

/**
 * The answer to the creation of a payment: parameters for an app of the channel, or a page where to
 * pay.
 */
export interface PayCreateResult {
  /** The number of the payment, not of the order. */
  orderNo?: string

  /** For the Alipay app, or its page. */
  orderString?: string
  payUrl?: string

  /** For the WeChat app, or its page. */
  partnerId?: string
  prepayId?: string
  nonceStr?: string
  timeStamp?: string
  package?: string
  sign?: string
  h5Url?: string

  payForm?: unknown
  paidAt?: string
  /** No money moves: a test environment. */
  payMock?: boolean
}
