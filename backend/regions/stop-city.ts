import { disableAccount, enableAccount } from '../accounts/console-accounts'
import { accounts } from '../core/accounts'
import type { Scene } from '../core/levers'
import type { Region } from '../core/regions'
import type { Db } from '../core/store'
import { saveInstance } from './open-city'

/**
 * Revokes an instance, or with `archivedAt` archives it: its accounts are out, and its city takes
 * no new orders. Archiving one that is revoked keeps in mind whom the revocation has disabled.
 */
export function stopInstance(db: Db, region: Region, archivedAt = region.archivedAt) {
  const enabled = db(accounts).list({ regionId: region.id }, ({ isDisabled }) => !isDisabled)
  for (const { id } of enabled) disableAccount(db, id)
  const stoppedAccountIds = [...(region.stoppedAccountIds ?? []), ...enabled.map(({ id }) => id)]
  return saveInstance(db, { ...region, isEnabled: false, archivedAt, stoppedAccountIds })
}

/**
 * Restores an instance: it operates again, with the accounts that its stop has disabled and no
 * others.
 */
export function restoreInstance({ db, now }: Scene, { stoppedAccountIds = [], ...region }: Region) {
  const restored = saveInstance(db, { ...region, isEnabled: true, archivedAt: undefined }, now)
  for (const { id } of db(accounts).list({ regionId: region.id })) {
    if (stoppedAccountIds.includes(id)) enableAccount(db, id)
  }
  return restored
}
