import { inChina } from '@/core/format/china-time'
import { momentOf } from '@/core/format/format'
import type { CaregiverOrder } from '../caregiver-order'

/** How far from its hour a visit is still the one that she came for. */
const NEAR_MS = 2 * 3_600_000

/** How early somebody may stand at the door. */
const EARLY_MS = 15 * 60_000

/** Of a band, its beginning. */
const visitOf = ({ scheduled_date, scheduled_time }: CaregiverOrder) =>
  momentOf(`${scheduled_date} ${scheduled_time?.slice(0, 5) ?? ''}`)

export const isDue = (order: CaregiverOrder, now: number) => now >= visitOf(order) - EARLY_MS

/**
 * What to ask before a check-in on another day or hours early: with several visits ahead, it is
 * easily the wrong one.
 */
export function checkInDoubt(order: CaregiverOrder, now: number) {
  const visit = visitOf(order)
  const isToday = inChina(visit).isSame(inChina(now), 'day')
  const isLate = visit < now
  if (!(Math.abs(visit - now) > NEAR_MS) || (isToday && isLate)) return undefined
  const shown = (ms: number) => inChina(ms).format(isToday ? 'HH:mm' : 'M月D日 HH:mm')
  return {
    title: isToday ? '还没到预约时间' : '本单不是今天的',
    text: `预约时间是 ${shown(visit)}，现在是 ${shown(now)}。确定为本单打卡吗？`,
    yes: '仍要打卡',
  }
}
