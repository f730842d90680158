import { type Account, accounts } from '../../core/auth'
import type { Area } from '../../core/platform'
import type { Db } from '../../core/store'
import { hkWorkers, type WorkerRecord } from './records'

/** The caregiver account to which a housekeeper's orders go. */
export const accountOf = (db: Db, { account_id = 0 }: WorkerRecord) => db(accounts).get(account_id)

/** Her number: the one that staff have typed until she has an account, then always her own. */
export const phoneOf = (db: Db, worker: WorkerRecord) => {
  const account = accountOf(db, worker)
  return account ? (account.phone ?? '') : worker.phone
}

export const housekeeperOf = (db: Db, account_id: number) => db(hkWorkers).find({ account_id })

/**
 * Knows a housekeeper by the number that staff have typed, once: whoever gets it after her is
 * somebody else.
 */
export function recogniseHousekeeper(db: Db, { id, role, phone }: Account) {
  if (role !== 'caregiver' || !phone || housekeeperOf(db, id)) return
  const worker = db(hkWorkers).find({ phone }, (one) => !accountOf(db, one))
  if (worker) db(hkWorkers).update(worker.id, { account_id: id })
}

export function recogniseHousekeepers(db: Db) {
  for (const { phone } of db(hkWorkers).list(
    (worker) => !!worker.phone && !accountOf(db, worker),
  )) {
    const account = db(accounts).find({ role: 'caregiver', phone })
    if (account) recogniseHousekeeper(db, account)
  }
}

/** The samples name a housekeeper's number alone. */
export const housekeeperAccounts: Area = {
  name: 'housekeeper-accounts',
  seedsAfter: ['housekeepers', 'login'],
  seed: recogniseHousekeepers,
}
