import type { PeriodType } from '@/console/operations/statistics/statistics-requests'
import { Refusal } from '../core/answer'
import { keyField } from '../core/body'
import { DAY, isDay, localDate, timeAt } from '../core/clock'

const LENGTHS = { day: 10, month: 7, year: 4 } as const

/** Its label is what the dates within it begin with. */
export interface Period {
  type: PeriodType
  label: string
  start: string
}

const firstDayOf = (date: string) => `${date}-01-01`.slice(0, 10)

function periodAt(type: PeriodType, day: string): Period {
  const label = day.slice(0, LENGTHS[type])
  return { type, label, start: firstDayOf(label) }
}

/** A day, a month or a year names a period of any type; without one it is the present. */
export function periodOf(query: URLSearchParams, now: number): Period {
  const type = keyField(query.get('type') ?? 'day', LENGTHS, '统计周期不正确')
  const date = query.get('date') || localDate(now)
  if (!/^[1-9]\d{3}(-\d\d){0,2}$/.test(date) || !isDay(firstDayOf(date))) {
    throw new Refusal(400, 'BAD_DATE', '日期格式应为 YYYY-MM-DD、YYYY-MM 或 YYYY')
  }
  return periodAt(type, firstDayOf(date))
}

export const periodBefore = ({ type, start }: Period) =>
  periodAt(type, localDate(timeAt(start, '12:00') - DAY))

/** The parts of a period: a month's days, or a year's months. */
export function partsOf({ type, label }: Period) {
  const length = { day: 0, month: 31, year: 12 }[type]
  return Array.from({ length }, (_, at) => `${label}-${String(at + 1).padStart(2, '0')}`).filter(
    (part) => isDay(firstDayOf(part)),
  )
}
