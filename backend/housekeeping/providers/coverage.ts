import { recordOf } from '../../caregiver/record'
import type { Db } from '../../core/store'
import { cityIdAt } from '../../location/cities'
import { accountOf } from './her-account'
import { hkProviders, hkWorkers } from './records'

/**
 * Whether a company has somebody who takes its orders in a city; without one, anywhere. Those who are
 * out of the question for an order are left out.
 */
export function canServe(
  db: Db,
  provider_id: number,
  cityId?: number,
  isOut = (_accountId: number) => false,
) {
  if (db(hkProviders).get(provider_id)?.status !== 'active') return false
  const workers = db(hkWorkers).list({ provider_id }, ({ accept_orders }) => accept_orders)
  return workers.some((worker) => {
    const account = accountOf(db, worker)
    if (!account || account.deletedAt || account.profile.status !== 'approved') return false
    if (isOut(account.id)) return false
    const worksIn = cityIdAt(db, recordOf(db, account.id).regionCode ?? '')
    return cityId === undefined ? worksIn !== undefined : worksIn === cityId
  })
}
