import { accounts } from '../core/auth'
import type { Scene } from '../core/levers'
import { maskedAccount } from '../core/masks'
import { invoiceHeaders } from './invoice-headers'
import { payMethods } from './pay-methods'

/** The invoice headers and pay methods that the sample family has saved. */
export function addSavedDetails({ db }: Scene) {
  const accountId = db(accounts).find({ role: 'family', phone: '13800000001' })?.id
  if (!accountId || db(payMethods).find({ accountId })) return
  for (const [type, title, tax_no] of [
    ['personal', '林晓雯', ''],
    ['company', '成都锦华文化传播有限公司', '91510104MA0000000X'],
  ] as const) {
    db(invoiceHeaders).insert({ accountId, type, title, tax_no })
  }
  for (const [type, label, number, bank_name] of [
    ['bank_card', '工资卡', '6214000000001234', '招商银行成都分行'],
    ['wechat', '我的微信', '13800000001', undefined],
  ] as const) {
    const saved = { account_no: maskedAccount(number), is_default: type === 'bank_card' }
    db(payMethods).insert({ accountId, type, label, bank_name, ...saved })
  }
}
