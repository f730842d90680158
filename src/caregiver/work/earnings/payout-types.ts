import type { RecordKind } from '@/core/ui/record-kind'
import type { PayoutType } from './earnings-records'

/** In the order in which a caregiver chooses. */
export const PAYOUT_TYPES = {
  alipay: { label: '支付宝', icon: 'alipay', color: '#1677FF', bg: '#E0F2FE' },
  wechat: { label: '微信', icon: 'weixin', color: '#16A34A', bg: '#DCFCE7' },
  bank_card: { label: '银行卡', icon: 'building-columns', color: '#1D4ED8', bg: '#DBEAFE' },
} as const satisfies Record<PayoutType, RecordKind>

/** The server may know kinds that this app does not. */
export const payoutType = (type: string): RecordKind | undefined =>
  Object.hasOwn(PAYOUT_TYPES, type) ? PAYOUT_TYPES[type as PayoutType] : undefined
