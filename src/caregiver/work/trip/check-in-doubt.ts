import { inChina } from '@/core/format/china-time'
import { momentOf } from '@/core/format/format'
import type { CaregiverOrder } from '../caregiver-order'

/** How early somebody may stand at the door. */
const EARLY_MS = 15 * 60_000

/** How late a visit may still be the one that she came for, be it past midnight. */
const LATE_MS = 12 * 3_600_000

/** Of a band, its beginning. */
const visitOf = ({ scheduled_date, scheduled_time }: CaregiverOrder) =>
  momentOf(`${scheduled_date} ${scheduled_time?.slice(0, 5) ?? ''}`)

export const isDue = (order: CaregiverOrder, now: number) => now >= visitOf(order) - EARLY_MS

function hoursText(visit: number, now: number) {
  const isToday = inChina(visit).isSame(inChina(now), 'day')
  const shown = (ms: number) => inChina(ms).format(isToday ? 'HH:mm' : 'M月D日 HH:mm')
  return `预约时间是 ${shown(visit)}，现在是 ${shown(now)}`
}

/**
 * What to ask before a check-in away from the visit's hour: with several visits ahead, it is easily the
 * wrong one.
 */
export function checkInDoubt(order: CaregiverOrder, now: number) {
  const visit = visitOf(order)
  const isEarly = visit - now > EARLY_MS
  if (!isEarly && !(now - visit > LATE_MS)) return undefined
  return {
    title: isEarly ? '还没到预约时间' : '预约时间早已过去',
    text: `${hoursText(visit, now)}。确定为本单打卡吗？`,
    yes: '仍要打卡',
  }
}

/** What to ask before the end of a service that may have been begun on the wrong visit. */
export const endDoubt = (order: CaregiverOrder, now: number) =>
  order.begun_early
    ? `${hoursText(visitOf(order), now)}。结束后本单即完成，不会再上门。如打错卡，请先撤回到达打卡`
    : undefined
