import { inChina } from '@/core/format/china-time'
import { momentOf } from '@/core/format/format'
import type { CaregiverOrder } from '../caregiver-order'

/** How early somebody may stand at the door. */
const EARLY_MS = 15 * 60_000

/** How early a visit may be the one that she came for. */
const NEAR_MS = 2 * 3_600_000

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
 * What to ask before a check-in hours early, or at the hour of another visit of hers: it is easily the
 * wrong one.
 */
export function checkInDoubt(order: CaregiverOrder, now: number) {
  const { likelier_visit: other } = order
  const visit = visitOf(order)
  if (!other && !(visit - now > NEAR_MS)) return undefined
  return {
    title: other ? '可能不是这一单' : '还没到预约时间',
    text: `${hoursText(visit, now)}。${other ? `您${other}，尚未打卡。` : ''}确定为本单打卡吗？`,
    yes: '仍要打卡',
  }
}

/** What to ask before the end of a service that may have been begun on the wrong visit. */
export const endDoubt = (order: CaregiverOrder, now: number) =>
  order.begun_early
    ? `${hoursText(visitOf(order), now)}。结束后本单即完成，不会再上门。如打错卡，请先撤回到达打卡`
    : undefined
