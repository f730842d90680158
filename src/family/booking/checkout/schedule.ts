import { inChina } from '@/core/format/china-time'
import { type DayEntry, isServedAt, nextDays, TIME_SLOTS } from '@/core/status/time-slots'
import type { ServiceOrderRequest } from './order-request'

export function todayDateItem(): DayEntry {
  const today = inChina()
  return {
    date: today.format('YYYY-MM-DD'),
    label: '今天',
    weekday: `周${'日一二三四五六'[today.day()]}`,
    isToday: true,
  }
}

/** The times at which a visit can begin. */
export function slotsWithin(serviceHours?: string): readonly string[] {
  const open = TIME_SLOTS.filter((slot) => isServedAt(slot, serviceHours))
  return open.length > 0 ? open : TIME_SLOTS
}

const firstSlotOn = (date: string, slots: readonly string[]) =>
  slots.find((slot) => !isSlotDisabled(slot, date))

/** The days on which a visit can begin: today as long as one of its hours lies ahead. */
export function bookableDays(slots = slotsWithin()): DayEntry[] {
  const today = todayDateItem()
  return firstSlotOn(today.date, slots) ? [today, ...nextDays(6)] : nextDays(7)
}

/** Gives the minutes since midnight; 0 for anything but a time of day. */
function slotToMinutes(text: string): number {
  const [, hours, minutes] = /^(\d{1,2}):(\d\d)$/.exec(text) ?? []
  return Number(hours ?? 0) * 60 + Number(minutes ?? 0)
}

export type Schedule = Pick<ServiceOrderRequest, 'orderMode' | 'scheduledDate' | 'scheduledTime'>

/** Whether a time of that day has passed. */
export function isSlotDisabled(slot: string, scheduledDate: string): boolean {
  const now = inChina()
  const today = now.format('YYYY-MM-DD')
  const isOver = slotToMinutes(slot) < now.hour() * 60 + now.minute()
  return scheduledDate < today || (scheduledDate === today && isOver)
}

/** Moves an hour that has passed, or that is not served, to the next one there is. */
export function withFutureSlot<Plan extends Omit<Schedule, 'orderMode'>>(
  plan: Plan,
  { slots = slotsWithin() }: { slots?: readonly string[] } = {},
): Plan {
  const { scheduledDate, scheduledTime } = plan
  if (slots.includes(scheduledTime) && !isSlotDisabled(scheduledTime, scheduledDate)) return plan
  const days = [scheduledDate, bookableDays(slots)[0]!.date]
  const day = days.find((date) => firstSlotOn(date, slots))!
  return { ...plan, scheduledDate: day, scheduledTime: firstSlotOn(day, slots)! }
}
