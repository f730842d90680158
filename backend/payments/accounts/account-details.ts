import type {
  AccountDetails,
  AccountType,
  DetailKey,
} from '@/console/payments/accounts/payment-account'
import { Refusal } from '../../core/answer'
import { type Fields, limitedText } from '../../core/body'

interface Detail {
  key: DetailKey
  label: string
  /** What it must look like, and the same in words. */
  format?: [RegExp, string]
  isOptional?: true
}

const COMPANY: Detail = { key: 'companyName', label: '企业全称' }
const LEGAL_PERSON: Detail = { key: 'legalPersonName', label: '法人姓名' }

const TYPES: Record<AccountType, { name: string; details: Detail[] }> = {
  corporate: {
    name: '银行对公账户',
    details: [
      COMPANY,
      {
        key: 'creditCode',
        label: '统一社会信用代码',
        format: [/^[0-9A-Z]{18}$/, '18位数字或大写字母'],
      },
      { key: 'bankName', label: '开户行全称' },
      { key: 'accountNo', label: '对公账号', format: [/^\d{15,19}$/, '15-19位数字'] },
      { key: 'bankLinkNo', label: '联行号', format: [/^\d{12}$/, '12位数字'], isOptional: true },
      LEGAL_PERSON,
      {
        key: 'legalPersonIdCard',
        label: '法人身份证号',
        format: [/^\d{17}[\dX]$/i, '18位（末位可为X）'],
      },
    ],
  },
  wecom: {
    name: '企业微信收款',
    details: [
      { key: 'accountNo', label: '微信支付商户号', format: [/^\d{10}$/, '10位纯数字'] },
      { key: 'companyName', label: '商户全称' },
      LEGAL_PERSON,
    ],
  },
  alipay: {
    name: '企业支付宝',
    details: [
      {
        key: 'accountNo',
        label: '企业支付宝账号',
        format: [/^(1\d{10}|[^\s@]+@[^\s@]+\.[^\s@]+)$/, '邮箱或11位手机号'],
      },
      COMPANY,
      LEGAL_PERSON,
    ],
  },
}

export const isCurrentType = (type: unknown): type is AccountType =>
  typeof type === 'string' && Object.hasOwn(TYPES, type)

export const typeName = (type: string) => (isCurrentType(type) ? TYPES[type].name : '历史账户')

/** The details of a type of account. One of an older type has a bank account's. */
export const detailsOf = (type: string) => TYPES[isCurrentType(type) ? type : 'corporate'].details

/** A text as one line: in a confirmation a second line could pass for another detail. */
export const oneLine = (sent: unknown, label: string) =>
  limitedText(sent, 100, label).replace(/\s+/g, ' ')

/** The details that a confirmation of this type shows, and no others: nobody has signed those. */
export function checkedDetails(type: AccountType, body: Fields): AccountDetails {
  const details: AccountDetails = {}
  for (const { key, label, format, isOptional } of detailsOf(type)) {
    const value = oneLine(body[key], label)
    if (!value && isOptional) continue
    if (!value) throw new Refusal(400, 'BAD_DETAIL', `校验未通过：请填写${label}`)
    if (format && !format[0].test(value)) {
      throw new Refusal(400, 'BAD_DETAIL', `${label}格式不正确，应为${format[1]}`)
    }
    details[key] = value
  }
  return details
}
