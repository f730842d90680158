import type { Bar } from '@/console/kit'
import { fmtYuan } from '@/core/format/format'
import { entryIn, safeArray, safeObject } from '@/core/format/safe'
import { ORDER_STATUS, type StatusEntry } from '@/core/status/status'
import { asNum, gmvBars, largest } from '../figures'
import type { CockpitSummary } from './cockpit-requests'

const CHARTS = ['statusDist', 'orderTrend', 'certDist', 'cityTop10'] as const

const isEmpty = (list: unknown) => safeArray(list).length === 0

const isAllZero = (todos: unknown) => Object.values(safeObject(todos)).every((one) => !asNum(one))

/**
 * What is shown after another answer: its empty charts blank nothing. The to-dos are the answer's:
 * what was decided must not go on waiting on the screen.
 */
export function merged(shown: CockpitSummary | undefined, answer: CockpitSummary): CockpitSummary {
  if (!shown) return answer
  const kept = CHARTS.filter((name) => isEmpty(answer[name]) && !isEmpty(shown[name]))
  return {
    ...answer,
    ...Object.fromEntries(kept.map((name) => [name, shown[name]])),
    todos: answer.todos ?? shown.todos,
  }
}

export const hasNoData = (summary: CockpitSummary) =>
  !asNum(summary.todayOrders) &&
  !asNum(summary.todayGmv) &&
  CHARTS.every((name) => isEmpty(summary[name])) &&
  isAllZero(summary.todos)

export const statusBars = ({ statusDist }: CockpitSummary): Bar[] =>
  safeArray(statusDist).map(({ status, count }) => {
    const { text, tone } = entryIn<StatusEntry>(ORDER_STATUS, status) ?? {
      text: `未知状态(${status})`,
      tone: 'muted',
    }
    return { label: text, tone, isStatus: true, value: asNum(count) }
  })

export const trendBars = ({ orderTrend }: CockpitSummary): Bar[] =>
  gmvBars(safeArray(orderTrend), 78, ({ day }, at) => (at % 5 === 0 ? day : ''))

const CERT_BAR_COLORS = ['brand', 'cyan', 'warning', 'violet'] as const

export function certBars({ certDist }: CockpitSummary): Bar[] {
  const rows = safeArray(certDist)
  const total = largest([rows.reduce((sum, { count }) => sum + asNum(count), 0)])
  return rows.map(({ cert_type, count }, at) => {
    const value = asNum(count)
    const share = Math.round((100 * value) / total)
    const tone = CERT_BAR_COLORS[at % CERT_BAR_COLORS.length]
    return { label: cert_type, value, share, tone, text: `${value}本 · ${share}%` }
  })
}

export function cityBars({ cityTop10 }: CockpitSummary): Bar[] {
  const rows = safeArray(cityTop10)
  const most = largest(rows.map(({ gmv }) => gmv))
  return rows.map(({ name, gmv }, at) => ({
    rank: at + 1,
    label: name || '—',
    value: asNum(gmv),
    text: fmtYuan(asNum(gmv)),
    share: Math.max(2, (100 * asNum(gmv)) / most),
    tone: at < 3 ? 'warning' : 'brand',
  }))
}
