import { levelLabel } from '../../care-plans/compliance'
import { judgeAnew } from '../../care-plans/planner'
import { Refusal } from '../../core/answer'
import { isDay, localDate } from '../../core/clock'
import type { Scene } from '../../core/levers'
import { tell } from '../../notices/notices'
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
  return concluded
}

export const tellFamily = (
  { db, now }: Scene,
  { id, accountId }: Elder,
  title: string,
  content: string,
) => tell(db, accountId, { type: 'system', title, content, elder_id: id }, now)

/** Which level holds for an elder, as her family is told it. */
export function conclusionText({
  name,
  disability_level: level,
  assessment_expiry: expiry,
}: Elder) {
  const until = level !== null && expiry ? `，有效期至 ${expiry}` : ''
  return `${name}的失能评估结论为${levelLabel(level) ?? '待评估'}${until}。`
}

/** The two days of a conclusion; null for one that is left empty. */
export function conclusionDays({ now }: Scene, sentDate: unknown, sentExpiry: unknown): Days {
  const date = dayOf(sentDate, '评估日期')
  const expiry = dayOf(sentExpiry, '有效期')
  if (date && date > localDate(now)) throw new Refusal(400, 'BAD_DATE', '评估日期不能晚于今天')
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
