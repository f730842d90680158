import { dotted, fmtAmount } from '@/console/kit'
import { centsToYuan, fmtDateTime, fmtYuan, yuanToCents } from '@/core/format/format'
import { entryIn, safeObject } from '@/core/format/safe'
import type { StatusEntry } from '@/core/status/status'
import type { FinanceExportLog, MallSale, OrderSettlementRow, Settlement } from './report-types'

/** The sum of some amounts in yuan, added in cents. */
export const fmtSum = (amounts: (number | string | null | undefined)[]) =>
  fmtAmount(centsToYuan(amounts.reduce<number>((sum, one) => sum + yuanToCents(one), 0)))

export const isMonth = (text: string) => /^\d{4}-(0[1-9]|1[0-2])$/.test(text)

export function orderStatusOf({ settle_status, status }: OrderSettlementRow): StatusEntry {
  if (settle_status === 'settled') return { text: '已结算', tone: 'success' }
  return status === 'refunded'
    ? { text: '已退款', tone: 'danger' }
    : { text: '待结算', tone: 'warning' }
}

const SPLIT_STATUS: Record<string, StatusEntry> = {
  settled: { text: '已结算', tone: 'success' },
  reversed: { text: '退款冲正', tone: 'danger' },
}

/** A split's state. One that is not known yet stands as it came. */
export const splitStatusOf = ({ status }: Settlement): StatusEntry =>
  entryIn(SPLIT_STATUS, status) ?? { text: status, tone: 'success' }

export const goodsText = ({ items_snapshot = [] }: MallSale) =>
  items_snapshot.map(({ name, quantity }) => `${name}×${quantity}`).join('、')

export const ratesText = ({ items_snapshot = [] }: MallSale) =>
  items_snapshot
    .filter(({ commissionRate }) => typeof commissionRate === 'number')
    .map(({ name, commissionRate }) => `${name} ${commissionRate}%`)
    .join('、') || '按加盟商默认抽佣'

const EXPORT_KINDS = new Map([
  ['export_reconciliation', '月度对账单导出'],
  ['export_payout_list', '打款清单导出'],
  ['export_franchisee_statement', '平台加盟商对账单'],
  ['export_employee_payout', '员工薪酬结算明细'],
  ['export_revenue_report', '平台营收报表'],
  ['export_city_commission', '城市抽佣汇总'],
  ['export_output_invoices', '平台开票记录'],
  ['export_input_invoices', '进项发票'],
  ['export_tax_certificates', '完税凭证'],
])

function detailOf({ detail }: FinanceExportLog) {
  try {
    return safeObject(typeof detail === 'string' ? JSON.parse(detail) : detail)
  } catch {
    return {}
  }
}

function maskText(action: string, isMasked: boolean) {
  if (action === 'export_tax_certificates') return undefined
  const number = /_invoices$/.test(action) ? '税号' : '卡号'
  return isMasked ? `${number}已脱敏` : `完整${number}`
}

export function logLines(entry: FinanceExportLog) {
  const { count = null, totalAmount = null, masked } = detailOf(entry)
  const facts = [
    fmtDateTime(entry.created_at),
    count !== null && `${count} 笔`,
    totalAmount !== null && fmtYuan(Number(totalAmount)),
    maskText(entry.action, masked === true),
  ]
  return {
    title: `${EXPORT_KINDS.get(entry.action) ?? '导出'} · ${entry.admin_name || '—'}`,
    facts: dotted(...facts),
  }
}
