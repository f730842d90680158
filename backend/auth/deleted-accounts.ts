import { forgetPapersOf } from '../caregiver/forget'
import { type Answer, Refusal } from '../core/answer'
import { type Account, accounts } from '../core/auth'
import { DAY, localTime, minuteOf } from '../core/clock'
import type { Db } from '../core/store'
import { forgetRecordsOf } from '../family/forget'
import { realNames } from '../identity/real-names'

const COOLING_OFF = 7 * DAY

/** Whether the days are over in which a deleted account can be restored. */
export const isGone = ({ deletedAt }: Account, now: number) =>
  deletedAt !== undefined && now >= deletedAt + COOLING_OFF

/** Takes the personal data and the number from an account. Its orders still find it by its id. */
export function anonymise(db: Db, { id, role, deletedAt }: Account) {
  db(accounts).put({ id, role, deletedAt, profile: {} })
  if (db(realNames).get(id)) db(realNames).remove(id)
  forgetRecordsOf(db, id)
  forgetPapersOf(db, id)
}

/**
 * Refuses the login of a deleted account. While it can be restored the refusal is thrown, so that
 * the code that came with it stays good for that. Afterwards the account gives its number free:
 * the next login finds nobody and may register anew.
 */
export function refuseOrAnonymise(db: Db, account: Account, now: number): Answer | undefined {
  if (account.deletedAt === undefined) return undefined
  if (isGone(account, now)) {
    anonymise(db, account)
    return new Refusal(403, 'ACCOUNT_DELETED', '该账号已注销，如需重新使用请重新注册').answer
  }
  const cooldownDeadline = minuteOf(localTime(account.deletedAt + COOLING_OFF))
  const text = `该账号已提交注销，冷静期至 ${cooldownDeadline}`
  throw new Refusal(403, 'ACCOUNT_DELETED', text, { phase: 'cooldown', cooldownDeadline })
}
