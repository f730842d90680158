import { entryIn } from '@/core/format/safe'
import type { RecordKind } from '@/core/ui/record-kind'
import type { PayoutAccount, PayoutType } from './earnings-records'

/** The kinds of payout account, in the order in which they are offered. */
export const PAYOUT_TYPES = {
  alipay: { label: '支付宝', icon: 'alipay', tone: 'sky' },
  wechat: { label: '微信', icon: 'weixin', tone: 'success' },
  bank_card: { label: '银行卡', icon: 'building-columns', tone: 'info' },
} as const satisfies Record<PayoutType, RecordKind>

/** The server may know kinds that this app does not. */
export const payoutType = (type: string) => entryIn<RecordKind>(PAYOUT_TYPES, type)

export const usualAccount = (accounts: PayoutAccount[]) =>
  accounts.find(({ is_default }) => is_default) ?? accounts[0]
