import { SETTLERS } from '@/console/shell/rights'
import { badField, Refusal } from '../../core/answer'
import { trimmedText } from '../../core/body'
import { isDay, localDate } from '../../core/clock'
import { type Columns, tableOf } from '../../core/columns'
import type { Granted } from '../../core/guard'
import { cents, yuan } from '../../core/money'
import { SpreadsheetAnswer } from '../../core/spreadsheet'
import { logExport } from '../../finance/export-log'

/** The day of an invoice that was made out. */
export function invoiceDay(value: unknown, now: number) {
  const day = trimmedText(value)
  if (!isDay(day)) throw badField('开票日期无效，请按 YYYY-MM-DD 填写真实日期')
  if (day > localDate(now)) throw badField('开票日期不能晚于今天')
  return day
}

const MOST_CENTS = 100_000_000_000

/** Yuan as cents, of `least` or more. */
export function centsIn(value: unknown, least: number, label: string) {
  const amount = typeof value === 'number' ? cents(value) : Number.NaN
  if (!(amount >= least && amount <= MOST_CENTS)) throw badField(`请填写正确的${label}`)
  return amount
}

type Exporting = Parameters<typeof logExport>[0] & Pick<Granted, 'may'>

/** Whether the tax numbers of an export are masked: whole ones are for those who make out invoices. */
export const isMaskedFor = ({ may }: Pick<Granted, 'may'>) => !may(SETTLERS)

/** A sheet of papers, which the export log names. */
export function exportOf<Row extends { amount_cents: number }>(
  call: Exporting,
  { name, action }: { name: string; action: string },
  columns: Columns<Row>,
  rows: Row[],
) {
  if (rows.length === 0) throw new Refusal(404, 'NOTHING_TO_EXPORT', `暂无可导出的${name}`)
  const totalAmount = yuan(rows.reduce((sum, { amount_cents }) => sum + amount_cents, 0))
  logExport(call, action, { count: rows.length, totalAmount, masked: isMaskedFor(call) })
  return new SpreadsheetAnswer({ name, rows: tableOf(columns, rows) })
}
