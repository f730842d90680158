import { judgeAnew } from '../../care-plans/planner'
import { Refusal } from '../../core/answer'
import { isDay } from '../../core/clock'
import type { Scene } from '../../core/levers'
import { type Elder, elders } from '../elders'

type Days = { date: string | null; expiry: string | null }

/** Sets an elder's one level. A new one judges also her care plans from now on. */
export function conclude(
  { db, now }: Scene,
  elder: Elder,
  disability_level: number | null,
  { date: assessment_date, expiry: assessment_expiry }: Days,
) {
  const changes = { disability_level, assessment_date, assessment_expiry }
  const concluded = db(elders).update(elder.id, changes)
  if (disability_level !== elder.disability_level) judgeAnew(db, concluded, now)
}

/** The two days of a conclusion; null for one that is left empty. */
export function conclusionDays(sentDate: unknown, sentExpiry: unknown): Days {
  const date = dayOf(sentDate, '评估日期')
  const expiry = dayOf(sentExpiry, '有效期')
  if (date && expiry && expiry <= date) {
    throw new Refusal(400, 'BAD_DATE', '有效期必须晚于评估日期')
  }
  return { date, expiry }
}

function dayOf(sent: unknown, label: string) {
  if ((sent ?? '') === '') return null
  if (typeof sent === 'string' && isDay(sent)) return sent
  throw new Refusal(400, 'BAD_DATE', `${label}不是有效的日期`)
}
