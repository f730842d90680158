import { inChina } from '@/core/format/china-time'
import { type DayEntry, nextDays, TIME_SLOTS } from '@/core/status/time-slots'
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

const firstSlotOn = (date: string) => TIME_SLOTS.find((slot) => !isSlotDisabled(slot, date))

/** The days on which a visit can begin: today as long as one of its hours lies ahead. */
export function bookableDays(): DayEntry[] {
  const today = todayDateItem()
  return firstSlotOn(today.date) ? [today, ...nextDays(6)] : nextDays(7)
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

/** Moves an hour that has passed to the next one there is: nobody can be promised the past. */
export function withFutureSlot<Plan extends Omit<Schedule, 'orderMode'>>(plan: Plan): Plan {
  if (!isSlotDisabled(plan.scheduledTime, plan.scheduledDate)) return plan
  const day = [plan.scheduledDate, bookableDays()[0]!.date].find(firstSlotOn)!
  return { ...plan, scheduledDate: day, scheduledTime: firstSlotOn(day)! }
}
