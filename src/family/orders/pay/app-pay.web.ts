import {
  ALIPAY_UNDONE,
  type PayOutcome,
  refusal,
  WECHAT_UNDONE,
  type WechatPrepay,
} from './pay-outcome'

// A browser cannot ask the channels' apps: their web pages take the payments.
export const HAS_PAY_APPS = false

export const payWithAlipay = async (_orderString?: string): Promise<PayOutcome> =>
  refusal(ALIPAY_UNDONE)

export const payWithWechat = async (_params?: Partial<WechatPrepay>): Promise<PayOutcome> =>
  refusal(WECHAT_UNDONE)
