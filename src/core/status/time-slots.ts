import { inChina } from '../format/china-time'
import { RESCHEDULE_MIN_AHEAD_HOURS } from '../limits'

/** The bookable start times of a day. */
export const TIME_SLOTS = [
  '08:00',
  '09:00',
  '10:00',
  '11:00',
  '13:00',
  '14:00',
  '15:00',
  '16:00',
  '17:00',
  '18:00',
  '19:00',
  '22:00',
] as const

export type TimeSlot = (typeof TIME_SLOTS)[number]

/** Whether a visit can begin at a time within the platform's hours, such as "08:00-20:00". */
export function isServedAt(slot: string, serviceHours = '') {
  const [from = '', to = '24:00'] = serviceHours.split('-')
  return slot >= from && slot < to
}

export type DayEntry = { date: string; label: string; weekday: string; isToday: boolean }

/** The days after today, tomorrow first. */
export function nextDays(count = 7): DayEntry[] {
  const today = inChina()
  return Array.from({ length: count }, (_, index) => {
    const day = today.add(index + 1, 'day')
    return {
      date: day.format('YYYY-MM-DD'),
      label: day.format('M月D日'),
      weekday: `周${'日一二三四五六'[day.day()]}`,
      isToday: false,
    }
  })
}

/** The slots of a day ("YYYY-MM-DD") that can still be booked. */
export function availableTimeSlotsForDate(date: string): TimeSlot[] {
  const now = inChina()
  if (date !== now.format('YYYY-MM-DD')) return [...TIME_SLOTS]
  const cutoff = now.add(RESCHEDULE_MIN_AHEAD_HOURS, 'hour')
  if (!cutoff.isSame(now, 'day')) return []
  const earliest = cutoff.format('HH:mm')
  return TIME_SLOTS.filter((slot) => slot >= earliest)
}
