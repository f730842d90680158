import { recordOf } from '../../caregiver/record'
import { accounts } from '../../core/auth'
import type { Db } from '../../core/store'
import { cityIdAt } from '../../location/cities'
import { hkProviders, hkWorkers } from './records'

/** Whether a company has somebody who takes its orders in a city; without one, anywhere. */
export function canServe(db: Db, provider_id: number, cityId?: number) {
  if (db(hkProviders).get(provider_id)?.status !== 'active') return false
  const workers = db(hkWorkers).list({ provider_id }, ({ accept_orders }) => accept_orders)
  return workers.some(({ phone }) => {
    const account = phone ? db(accounts).find({ role: 'caregiver', phone }) : undefined
    if (!account || account.deletedAt || account.profile.status !== 'approved') return false
    const worksIn = cityIdAt(db, recordOf(db, account.id).regionCode ?? '')
    return cityId === undefined ? worksIn !== undefined : worksIn === cityId
  })
}
