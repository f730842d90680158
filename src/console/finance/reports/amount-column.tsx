import { type Column, fmtAmount, Line } from '@/console/kit'

/** A column of yuan, right-aligned; what a refund has taken back is red. */
export function amountColumn<Row>(
  title: string,
  yuanOf: (row: Row) => number | null | undefined,
  width = 96,
): Column<Row> {
  return {
    title,
    width,
    align: 'end',
    cell: (row) => (
      <Line tone={(yuanOf(row) ?? 0) < 0 ? 'danger' : 'ink'}>{fmtAmount(yuanOf(row))}</Line>
    ),
  }
}
