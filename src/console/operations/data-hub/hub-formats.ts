import { timeAs } from '@/console/kit'
import { inChina } from '@/core/format/china-time'

const isFigure = (value: unknown): value is number => Number.isFinite(value)

/** Rounds halves away from zero, also those that `toFixed` alone sees a hair below: 1.15, say. */
function fixed(value: number, decimals: number) {
  const shifted = Number((Math.abs(value) * 10 ** decimals).toPrecision(15))
  return ((Math.sign(value) * Math.round(shifted)) / 10 ** decimals).toFixed(decimals)
}

export function fmtNum(value: unknown) {
  if (!isFigure(value)) return '0'
  if (value < 10_000) return String(Math.round(value))
  return `${fixed(value / 10_000, value < 100_000 ? 1 : 0)}万`
}

/** Short, for a glance: "¥1.2万". Imported as `hub`, it is not taken for the apps' `fmtMoney`. */
export function fmtMoney(value: unknown) {
  if (!isFigure(value)) return '¥0'
  return value < 10_000 ? `¥${fixed(value, 0)}` : `¥${fixed(value / 10_000, 1)}万`
}

export const fmtPct = (value: unknown) => (isFigure(value) ? `${fixed(value, 1)}%` : '0%')

export const fmtRating = (value: unknown) => (isFigure(value) && value ? fixed(value, 2) : '—')

/** The length of a bar in a ranking, against its first row. */
export const shareOf = (value = 0, first = 0) =>
  Math.min(100, Math.max(2, (100 * value) / (first || 1)))

const DAY = 'YYYY/M/D'
const MOMENT = `${DAY} HH:mm:ss`

export const fmtDay = (time?: string | null) => timeAs(DAY, time)
export const fmtMoment = (time?: string | null) => timeAs(MOMENT, time)

/** The end of a caption, which says when the figures were read. */
export const asOf = (readAt: number) => `数据截至 ${inChina(readAt).format(MOMENT)}`
