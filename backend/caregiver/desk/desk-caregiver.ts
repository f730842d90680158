import { own } from '../../core/answer'
import { type Account, accounts } from '../../core/auth'
import { localTime } from '../../core/clock'
import type { Cities } from '../../core/scope'
import type { Db } from '../../core/store'
import { isPresent } from '../../device/presence'
import { banOf } from '../bars'
import { scoreOf } from '../behavior-score'
import { cityIdOf } from '../standing'

export const CAREGIVER_PATH = '/api/v1/admin/caregivers/:id'

export const CAREGIVER_READERS = {
  codes: ['order.view', 'review.view', 'qc.view', 'review.approve'],
} as const

/** The caregiver of a request's path: one of the caller's cities. */
export const deskCaregiver = (call: { db: Db; cities: Cities; params: Record<string, string> }) =>
  own(
    call.db(accounts).get(Number(call.params.id)),
    ({ id, role }) => role === 'caregiver' && call.cities.reaches(cityIdOf(call.db, id)),
  )

/** For the operation log, where names repeat. */
export const namedInLog = ({ id, profile }: Account) =>
  `护工 ${profile.realName || profile.nickname || '未命名'}（ID ${id}）`

/** Her score, and what she may do just now, as every console screen reads it. */
export function accountStateOf(db: Db, id: number, now: number) {
  const ban = banOf(db, id, now)
  return {
    ...scoreOf(db, id),
    banned_until: ban && localTime(ban.until),
    ban_reason: ban?.reason,
    is_online: isPresent(db, id, now),
  }
}
