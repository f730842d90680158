/** What came of a payment in the channel's app. "ok" is the app's word, not yet the server's. */
export interface PayOutcome {
  ok: boolean
  /** "CANCELLED", "UNKNOWN" while the channel still confirms, or the app's own code. */
  code?: string
  /** What the user is told, whenever the outcome is not ok. */
  msg?: string
}

/** The parameters that WeChat wants, as the server signed them. */
export interface WechatPrepay {
  partnerId: string
  prepayId: string
  nonceStr: string
  timeStamp: string
  package: string
  sign: string
}

export const refusal = (msg: string, code?: string): PayOutcome => ({ ok: false, code, msg })

export const NO_PAYMENT = refusal('当前安装包未开通支付功能')
export const ALIPAY_UNDONE = '支付宝支付未完成，请重试'
export const WECHAT_UNDONE = '微信支付未完成，请重试'
export const CANCELLED = refusal('已取消支付', 'CANCELLED')
export const UNKNOWN = refusal('支付结果确认中，请稍后在订单列表查看', 'UNKNOWN')
