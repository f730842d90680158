import { entryIn } from '@/core/format/safe'
import type { RecordKind } from '@/core/ui/record-kind'
import type { PayMethodType } from '../pay-method'

type Kind = RecordKind & {
  nameExample: string
  account: { label: string; placeholder: string; missing: string }
}

/** The kinds of pay method, in the order in which they are offered. */
export const PAY_METHOD_KINDS: Record<PayMethodType, Kind> = {
  bank_card: {
    label: '银行卡',
    icon: 'building-columns',
    tone: 'info',
    nameExample: '如 招商银行储蓄卡',
    account: { label: '银行卡号', placeholder: '请输入卡号', missing: '请填写银行卡号' },
  },
  wechat: {
    label: '微信支付',
    icon: 'weixin',
    tone: 'success',
    nameExample: '如 我的微信',
    account: { label: '账号', placeholder: '微信号/绑定手机号', missing: '请填写账号' },
  },
  alipay: {
    label: '支付宝',
    icon: 'alipay',
    tone: 'sky',
    nameExample: '如 我的微信',
    account: { label: '账号', placeholder: '支付宝账号/手机号', missing: '请填写账号' },
  },
}

/** How a kind of pay method shows. The server may know kinds that this app does not. */
export const kindOfPayMethod = (type: string): Kind =>
  entryIn(PAY_METHOD_KINDS, type) ?? PAY_METHOD_KINDS.bank_card
