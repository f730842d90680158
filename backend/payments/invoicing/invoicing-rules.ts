import { badField, Refusal } from '../../core/answer'
import { trimmedText } from '../../core/body'
import { isDay } from '../../core/clock'
import { type Columns, tableOf } from '../../core/columns'
import { cents } from '../../core/money'
import { SpreadsheetAnswer } from '../../core/spreadsheet'

export const SETTLERS = { codes: ['finance.settle'] } as const

export function invoiceDay(value: unknown) {
  const day = trimmedText(value)
  if (!isDay(day)) throw badField('开票日期无效，请按 YYYY-MM-DD 填写真实日期')
  return day
}

const MOST_CENTS = 100_000_000_000

/** Yuan as cents, of `least` or more. */
export function centsIn(value: unknown, least: number, label: string) {
  const amount = typeof value === 'number' ? cents(value) : Number.NaN
  if (!(amount >= least && amount <= MOST_CENTS)) throw badField(`请填写正确的${label}`)
  return amount
}

export function exportOf<Row>(name: string, columns: Columns<Row>, rows: Row[]) {
  if (rows.length === 0) throw new Refusal(404, 'NOTHING_TO_EXPORT', `暂无可导出的${name}`)
  return new SpreadsheetAnswer({ name, rows: tableOf(columns, rows) })
}
