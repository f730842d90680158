import type { Account } from '../core/auth'
import { localTime } from '../core/clock'
import type { Db } from '../core/store'
import { notices, tell } from '../notices/notices'
import { momentText } from '../orders/order-notices'
import { recheckStateOf } from './recheck-state'

const TITLE = '活体复检提醒'

/**
 * Tells a caregiver once of a re-check that the rules ask for: two days or one order ahead, or she would
 * be barred from one order to the next. It is asked when she looks for orders, of her alone: with the
 * passing of time each request would go through all caregivers.
 */
export function remindOfRecheck(db: Db, { id, profile }: Account, now: number) {
  const { periodic, isInReview, recheckedAt = 0, endsAt } = recheckStateOf(db, id, now)
  if (!periodic || isInReview || profile.status !== 'approved') return
  const since = localTime(recheckedAt)
  const isTold = ({ title, created_at }: { title: string; created_at: string }) =>
    title === TITLE && created_at >= since
  if (db(notices).count({ accountId: id }, isTold) > 0) return
  const [before, or] = endsAt ? [`在${momentText(endsAt)}前`, '，逾期将暂停接单'] : ['', '']
  const content = `${periodic}。请${before}到「认证与资质」完成活体复检${or}`
  tell(db, id, { type: 'system', topic: 'papers', title: TITLE, content }, now)
}
