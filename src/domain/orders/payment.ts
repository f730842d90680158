/** What pays for an order; the pay screens call WeChat "wx". */
export type PayChannel = 'wechat' | 'alipay'

/** The bank account that families can transfer to where online payment is closed. */
export interface OfflineAccount {
  accountName: string
  bankName: string
  accountNo: string
}

/**
 * The answer to the creation of a payment: parameters for an app of the channel, or a page where to
 * pay.
 */
export interface PayCreateResult {
  /** The number of the payment; of an order of goods, the order's own. */
  orderNo?: string

  /** What the Alipay app takes, or its page. */
  orderString?: string
  payUrl?: string

  /** What the WeChat app takes, with the fields that follow, or its page. */
  partnerId?: string
  prepayId?: string
  nonceStr?: string
  timeStamp?: string
  package?: string
  sign?: string
  h5Url?: string

  payForm?: unknown
  paidAt?: string
  /** Whether no money moves, as in a test environment. */
  payMock?: boolean
}
