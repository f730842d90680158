import { hashPassword, isPassword } from '../auth/passwords'
import type { Account } from '../core/accounts'
import { pick } from '../core/pick'
import type { Collection, Db, Row } from '../core/store'
import { housekeeperOf } from '../housekeeping/providers/her-account'
import { hkWorkers } from '../housekeeping/providers/records'
import { rechecks, recheckTasks } from '../identity/recheck-state'
import { banOf } from './bars'
import { stopOf } from './behavior-score'
import { careWorkers } from './care-workers'
import { savedRules } from './listen-rules'
import { adjustments, settlements } from './money/books'
import { payoutAccounts } from './money/payout-accounts'
import { certificates } from './qualify/certificates'
import { type CaregiverRecord, caregiverRecords, changeRecord, recordOf } from './record'
import { schedules } from './schedule'

/** Where she has worked: her city's books go on counting what she has earned there. */
const KEPT = ['id', 'regionCode', 'areaId'] as const

const OWN: Collection<Row & { accountId: number }>[] = [
  certificates,
  careWorkers,
  rechecks,
  recheckTasks,
]

/** Under her account's id. */
const SETTINGS: Collection<Row>[] = [schedules, savedRules]

/** Whoever has earned money stays known to the books of pay and taxes, as the law asks. */
export function payeeToKeep(db: Db, { id, phone, profile }: Account) {
  const hers = { caregiver_id: id }
  const hasEarned = db(settlements).count(hers) > 0 || db(adjustments).count(hers) > 0
  return hasEarned && profile.realName ? { name: profile.realName, phone } : undefined
}

/** Takes away who a caregiver who has deleted her account was, how she worked and was paid. */
export function forgetPapersOf(db: Db, accountId: number, now: number) {
  const record = db(caregiverRecords).get(accountId)
  if (record) {
    const bars = barsOf(db, record, now)
    db(caregiverRecords).put({ ...pick(record, KEPT), ...bars })
  }
  for (const own of OWN) {
    for (const { id } of db(own).list({ accountId })) db(own).remove(id)
  }
  for (const { id } of db(payoutAccounts).list({ caregiver_id: accountId })) {
    db(payoutAccounts).remove(id)
  }
  const housekeeper = housekeeperOf(db, accountId)
  if (housekeeper) db(hkWorkers).remove(housekeeper.id)
  for (const own of SETTINGS) if (db(own).get(accountId)) db(own).remove(accountId)
}

/** What a new account does not rid her of, with all by which she is known again. */
function barsOf(db: Db, { id, idCardNo }: CaregiverRecord, now: number) {
  const ban = banOf(db, id, now)
  const isStopped = stopOf(db, id) !== undefined
  if (!idCardNo || !(ban || isStopped)) return {}
  const barredHash = hashPassword(idCardNo)
  return { ban, isRestricted: isStopped, barredHash, barredEnd: endOf(idCardNo) }
}

/** Tells a hundred numbers apart. With more of it, all that are left could be tried on the hash. */
const endOf = (idCardNo: string) => idCardNo.slice(-2)

/** Puts a ban or a restriction of her deleted account on the one that she has now. */
export function takeUpBars(db: Db, id: number) {
  const { idCardNo = '' } = recordOf(db, id)
  const end = endOf(idCardNo)
  const former = db(caregiverRecords).find(
    ({ barredHash, barredEnd = end }) =>
      barredHash !== undefined && barredEnd === end && isPassword(idCardNo, barredHash),
  )
  if (!former) return
  db(caregiverRecords).put(pick(former, KEPT))
  changeRecord(db, id, pick(former, ['ban', 'isRestricted']))
}
