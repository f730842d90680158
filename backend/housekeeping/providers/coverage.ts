import { recordOf } from '../../caregiver/record'
import type { Db } from '../../core/store'
import { cityIdAt } from '../../location/cities'
import type { OrderRecord } from '../../orders/order-record'
import { accountOf } from './her-account'
import { hkProviders, hkWorkers } from './records'

/**
 * Whether a company has somebody who takes its orders in a city; without one, anywhere. Those who do
 * not want the order in question are left out.
 */
export function canServe(
  db: Db,
  provider_id: number,
  cityId?: number,
  { declined = [] }: Pick<OrderRecord, 'declined'> = {},
) {
  if (db(hkProviders).get(provider_id)?.status !== 'active') return false
  const workers = db(hkWorkers).list({ provider_id }, ({ accept_orders }) => accept_orders)
  return workers.some((worker) => {
    const account = accountOf(db, worker)
    if (!account || account.deletedAt || account.profile.status !== 'approved') return false
    if (declined.some(({ by }) => by === account.id)) return false
    const worksIn = cityIdAt(db, recordOf(db, account.id).regionCode ?? '')
    return cityId === undefined ? worksIn !== undefined : worksIn === cityId
  })
}
