import { momentOf, twoDigits } from '@/core/format/format'

/** A time of the backend in ms; NaN for none. */
const timeOf = (text?: string) => momentOf(text ?? '')

interface Times {
  start_time?: string
  paused_ms?: number
  end_time?: string
}

/** How long the service has lasted at `now`, a time of the backend's clock. */
export function secondsServed({ start_time, end_time, paused_ms = 0 }: Times, now: number) {
  const seconds = Math.floor(((timeOf(end_time) || now) - timeOf(start_time) - paused_ms) / 1000)
  return Math.max(0, seconds || 0)
}

export function servedText(seconds: number) {
  const minutes = Math.floor(seconds / 60)
  return minutes >= 60
    ? `${Math.floor(minutes / 60)} 小时 ${twoDigits(minutes % 60)} 分`
    : `${twoDigits(minutes)}:${twoDigits(seconds % 60)}`
}

export const isTimeUp = (seconds: number, plannedMinutes: number) =>
  plannedMinutes > 0 && seconds >= plannedMinutes * 60

const REMIND_BEFORE_MINUTES = 5

export const isTimeNearlyUp = (seconds: number, plannedMinutes: number) =>
  isTimeUp(seconds + REMIND_BEFORE_MINUTES * 60, plannedMinutes)
