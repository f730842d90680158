import { queryOptions } from '@tanstack/react-query'
import { read } from '@/core/api/request'
import type { Figure } from '../figures'

export type PeriodType = 'day' | 'month' | 'year'

/** A period of the statistics; without a date the present one. */
export type Period = { type: PeriodType; date?: string }

type Figures = Record<string, number | null | undefined>

export type StatisticsReport = {
  /** "2026-05-01", "2026-05" or "2026". */
  periodLabel?: string
  /** The first day of this period; `prevStart` is that of the one before. */
  start?: string
  prevStart?: string
  snapshot?: { isSnapshot?: boolean; timezone?: string }
  base?: Figures
  prev?: Figures
  trend?: { d: string; orders: NonNullable<Figure>; gmv: NonNullable<Figure> }[]
  domain?: Partial<Record<'finance' | 'qc' | 'cs' | 'ops', Figures>>
}

const PATH = '/api/v1/admin/statistics'

/** The statistics of a period. An answer stands for its own period only. */
export const statisticsOf = ({ type, date }: Period) =>
  queryOptions({
    queryKey: ['console', 'statistics', type, date],
    queryFn: () => read<StatisticsReport>(PATH, { query: { type, date } }),
    gcTime: 0,
  })

export type ExportFormat = 'xlsx' | 'report' | 'csv'

/** The export of a period. `scope` is the label that the file carries. */
export function exportOf({ type, date }: Period, format: ExportFormat, scope: string) {
  const isReport = format === 'report'
  const path = isReport ? `report?type=${type}` : `export?type=${type}&format=${format}`
  const day = date ? `&date=${encodeURIComponent(date)}` : ''
  return {
    path: `${PATH}/${path}${day}&scope=${encodeURIComponent(scope)}`,
    fallbackName: `${type}-stats.${isReport ? 'html' : format}`,
  }
}
