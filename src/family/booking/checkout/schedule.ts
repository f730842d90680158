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

export const bookableDays = () => [todayDateItem(), ...nextDays(6)]

/** Gives the minutes since midnight; 0 for anything but a time of day. */
function slotToMinutes(text: string): number {
  const [, hours, minutes] = /^(\d{1,2}):(\d\d)$/.exec(text) ?? []
  return Number(hours ?? 0) * 60 + Number(minutes ?? 0)
}

export type Schedule = Pick<ServiceOrderRequest, 'orderMode' | 'scheduledDate' | 'scheduledTime'>

/**
 * Whether a time cannot be had. "At once" may name any hour of today; an appointment must lie
 * ahead.
 */
export function isSlotDisabled(
  slot: string,
  { orderMode, scheduledDate }: Omit<Schedule, 'scheduledTime'>,
): boolean {
  const now = inChina()
  return (
    orderMode === 'appointment' &&
    scheduledDate === now.format('YYYY-MM-DD') &&
    slotToMinutes(slot) < now.hour() * 60 + now.minute()
  )
}

/** Moves an hour that has passed to the next one that is left today. */
export function withFutureSlot<Plan extends Schedule>(plan: Plan): Plan {
  if (!isSlotDisabled(plan.scheduledTime, plan)) return plan
  const next = TIME_SLOTS.find((slot) => !isSlotDisabled(slot, plan))
  return next ? { ...plan, scheduledTime: next } : plan
}
