import { safeNumber } from '@/core/format/safe'

/** A figure as the backend sends it. What is no number counts as 0. */
export type Figure = number | string | null | undefined

export const asNum = (value: unknown) => safeNumber(value)

/** A percentage, rounded to at most so many decimals. */
export function asPct(value: unknown, decimals = 0) {
  const rate = safeNumber(value, Number.NaN)
  return Number.isNaN(rate) ? '—' : `${Math.round(rate * 10 ** decimals) / 10 ** decimals}%`
}

/** The value against which bars are measured: at least 1. */
export const largest = (values: unknown[]) => Math.max(1, ...values.map(asNum))

/** Vertical bars as high as their GMV, under their orders. An empty one has 4 of `height` steps. */
export function gmvBars<Row extends { orders: Figure; gmv: Figure }>(
  rows: Row[],
  height: number,
  labelOf: (row: Row, at: number) => string,
) {
  const most = largest(rows.map(({ gmv }) => gmv))
  return rows.map((row, at) => ({
    label: labelOf(row, at),
    value: asNum(row.orders),
    share: (100 * Math.max(4, Math.round((height * asNum(row.gmv)) / most))) / height,
  }))
}
