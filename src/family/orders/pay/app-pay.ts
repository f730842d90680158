import { FLAVOR_FEATURES } from '@/core/flavor'
import { loadAlipay } from '@/device/alipay'
import { AppSilence } from '@/device/other-app'
import { hasWechatApp, registeredWechat, wordOfWechat } from '@/device/wechat'
import {
  ALIPAY_UNDONE,
  CANCELLED,
  NO_PAYMENT,
  type PayOutcome,
  refusal,
  UNKNOWN,
  WECHAT_UNDONE,
  type WechatPrepay,
} from './pay-outcome'

/** Whether the channels' own apps can be asked from here. */
export const HAS_PAY_APPS = true

/** Pays in the Alipay app. Never throws. */
export async function payWithAlipay(orderString?: string): Promise<PayOutcome> {
  if (!FLAVOR_FEATURES.payment) return NO_PAYMENT
  if (!orderString) return refusal('支付宝支付参数缺失，请重试')
  try {
    const alipay = await loadAlipay()
    const answer: { resultStatus?: unknown } | null = await alipay.alipay(orderString)
    const status = answer?.resultStatus == null ? undefined : String(answer.resultStatus)
    if (status === '9000') return { ok: true }
    if (status === '6001') return CANCELLED
    if (status === '8000' || status === '6004') return UNKNOWN
    return refusal(ALIPAY_UNDONE, status)
  } catch {
    return refusal(ALIPAY_UNDONE)
  }
}

/**
 * How long WeChat may take to answer once the user is back, in ms. Whoever waits for the payment
 * has asked the server several times by then.
 */
const ANSWERING = 10_000

/** Pays in the WeChat app. Never throws. */
export async function payWithWechat(params?: Partial<WechatPrepay>): Promise<PayOutcome> {
  if (!FLAVOR_FEATURES.payment) return NO_PAYMENT
  const {
    partnerId,
    prepayId,
    sign,
    nonceStr = '',
    timeStamp = '',
    package: pack = '',
  } = params ?? {}
  if (!partnerId || !prepayId || !sign) return refusal('微信支付参数缺失，请重试')
  const request = { partnerId, prepayId, nonceStr, timeStamp, package: pack, sign }
  try {
    const wechat = await registeredWechat()
    if (!wechat) return refusal(WECHAT_UNDONE)
    if (!(await hasWechatApp(wechat))) return refusal('未检测到微信客户端，请先安装微信')
    const { errCode } = await wordOfWechat(wechat.requestPayment(request), ANSWERING)
    const code = errCode == null ? '' : Number(errCode)
    if (code === 0) return { ok: true }
    return code === -2 ? CANCELLED : refusal(WECHAT_UNDONE, String(code))
  } catch (error) {
    // Somebody who came back without a word may have paid.
    return error instanceof AppSilence && error.hasOpened ? UNKNOWN : refusal(WECHAT_UNDONE)
  }
}
