import { inChina } from '@/core/format/china-time'
import { momentOf } from '@/core/format/format'

type Time = string | null | undefined

/** A time of the backend to the second, as logs show it: "2026-06-01 09:30:15". */
export const toTheSecond = (time?: Time) => (time ?? '').slice(0, 19).replace('T', ' ')

/** The same to the minute. */
export const toTheMinute = (time?: Time) => toTheSecond(time).slice(0, 16)

/** A time in China, in that form; `missing` stands for none, and for a text that is no time. */
export function timeAs(form: string, time: Time, missing = '—') {
  const date = inChina(momentOf(time ?? ''))
  return date.isValid() ? date.format(form) : missing
}

/** Unlike `fmtDateTime`, it does not show a text that is no time. */
export const timeText = (time?: Time, missing = '-') => timeAs('YYYY-MM-DD HH:mm', time, missing)
