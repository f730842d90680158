import { type Account, accounts } from '../core/auth'
import { localTime } from '../core/clock'
import type { Db } from '../core/store'
import { notices, tell } from '../notices/notices'
import { momentText } from '../orders/order-notices'
import { recheckStateOf } from './recheck-state'

const TITLE = '活体复检提醒'

/**
 * Tells each caregiver once of a re-check that the rules ask for: two days or one order ahead, or she
 * would be barred from one order to the next.
 */
export function remindOfRechecks(db: Db, now: number) {
  const isAsked = ({ id, profile, deletedAt }: Account) => {
    if (profile.status !== 'approved' || deletedAt) return false
    const { periodic, isInReview, verifiedAt = 0 } = recheckStateOf(db, id, now)
    if (!periodic || isInReview) return false
    const since = localTime(verifiedAt)
    return !db(notices).count(
      { accountId: id },
      ({ title, created_at }) => title === TITLE && created_at >= since,
    )
  }
  for (const { id } of db(accounts).list({ role: 'caregiver' }, isAsked)) {
    const { periodic, endsAt } = recheckStateOf(db, id, now)
    const [before, or] = endsAt ? [`在${momentText(endsAt)}前`, '，逾期将暂停接单'] : ['', '']
    const content = `${periodic}。请${before}到「认证与资质」完成活体复检${or}`
    tell(db, id, { type: 'system', topic: 'papers', title: TITLE, content }, now)
  }
}
