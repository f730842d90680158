import { ApiError, BASE, failureText } from '@/core/api/api'
import type { FormErrors } from '@/core/form/use-form'
import { centsToYuan, fmtYuan, yuanToCents } from '@/core/format/format'
import { safeArray, safeNumber } from '@/core/format/safe'
import { asPath } from '@/core/router/params'
import type { CaregiverEarnings } from '../../work/earnings/earnings-records'
import { typedAmount, type WithdrawalValues } from '../../work/earnings/earnings-rules'
import { PAYOUT_TYPES } from '../../work/earnings/payout-types'
import type { PayoutChannel } from './payout-requests'

export type Balance = ReturnType<typeof balanceOf>

export function balanceOf({ available, balance, frozen, totalWithdrawn }: CaregiverEarnings) {
  const free = available ?? centsToYuan(yuanToCents(balance) - yuanToCents(frozen))
  return {
    available: Math.max(0, safeNumber(free)),
    frozen: safeNumber(frozen),
    withdrawn: safeNumber(totalWithdrawn),
  }
}

export function payoutErrors(
  values: WithdrawalValues,
  available: number,
): FormErrors<WithdrawalValues> {
  const amount = typedAmount(values.amount)
  if (values.accountId === undefined) return { accountId: '请先绑定提现账户' }
  if (amount <= 0) return { amount: '请输入有效提现金额' }
  return amount > available ? { amount: `提现金额不能超过可用余额 ${fmtYuan(available)}` } : {}
}

const PAYOUT_AUTH_FIELD_LABELS = new Map([
  ['appid', '微信开放平台 AppID'],
  ['oauthSecret', '微信开放平台 OAuth Secret'],
  ['appId', '支付宝 AppID'],
  ['privateKey', '支付宝应用私钥'],
  ['alipayPublicKey', '支付宝公钥'],
  ['oauthRedirectUri', '官方授权回调地址'],
])

const withMissing = (text: string, keys: string[]) =>
  [
    text,
    '',
    '缺失配置项：',
    ...keys.map((key) => `· ${PAYOUT_AUTH_FIELD_LABELS.get(key) ?? key}`),
  ].join('\n')

export const notConfigured = (channel: PayoutChannel, missing?: string[]) => ({
  title: `${PAYOUT_TYPES[channel].label}授权未配置`,
  text: withMissing(
    '该渠道官方授权尚未配置，暂无法完成绑定（错误码：PAYOUT_PROVIDER_NOT_CONFIGURED）。',
    safeArray(missing),
  ),
})

export function authFailure(error: unknown) {
  const text = failureText(error, '请稍后重试')
  const missing = error instanceof ApiError ? error.data?.missing : undefined
  return { title: '授权失败', text: Array.isArray(missing) ? withMissing(text, missing) : text }
}

/** A page of the backend, a secure one elsewhere, or one of the two apps; nothing else is opened. */
export function authorisationLink(url: unknown) {
  if (asPath(url)) return BASE + url
  return typeof url === 'string' && /^(https|alipays?|weixin):\/\//i.test(url) ? url : undefined
}
