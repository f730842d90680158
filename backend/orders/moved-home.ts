import { isAccepted, isAhead } from '@/core/status/order-status'
import type { VisitLeftBehind } from '@/domain/elders/service-address'
import { cityIdOf } from '../caregiver/standing'
import type { Db } from '../core/store'
import type { FamilyAddress } from '../family/addresses'
import { openCancelRequest } from './cancel-request-record'
import { takeBackOrder } from './caregiver-moves'
import { addressOf, correctVisits, isAtHome, isToCome, visitsTo } from './home-visits'
import { moveOrder } from './order-moves'
import { tellOfDoor } from './order-notices'
import { type OrderRecord, serviceOrders, visitTime } from './order-record'
import { doorNow } from './weekly-visits'

/**
 * Tells the visits to come what has changed of their address; `was` is what it said before, if it is the
 * same home. After a move they keep their door, but for the next one of a running package: the platform
 * has planned it by itself, and nobody has agreed to the old door as long as no caregiver has accepted.
 */
export function followAddress(db: Db, now: number, address: FamilyAddress, was?: FamilyAddress) {
  const corrected = correctVisits(db, address, was)
  for (const order of corrected.filter((one) => !isAtHome(one, address))) {
    tellOfDoor(db, order, address.detail, now)
  }
  for (const order of visitsTo(db, address)) {
    const isPlanned = order.series && isAhead(order) && !isAccepted(order)
    const changes = isPlanned && !isAtHome(order, address) && doorNow(db, order)
    if (!changes) continue
    const by = address.accountId
    const next = moveOrder(db, order, 'followAddress', { now, by, changes })!
    const { caregiver_id, city_id } = next
    if (caregiver_id !== undefined && cityIdOf(db, caregiver_id) !== city_id) {
      takeBackOrder({ db, now, order: next }, by)
    }
  }
}

/** A family's visits that still go to a home that it has left or deleted, the next one first. */
export const visitsLeftBehind = (db: Db, accountId: number): VisitLeftBehind[] =>
  db(serviceOrders)
    .list({ accountId }, (order) => isToCome(order) && isLeftBehind(db, order))
    .sort((a, b) => visitTime(a) - visitTime(b))
    .map(({ id, package_name, items_snapshot, scheduled_date, scheduled_time }) => ({
      id,
      title: package_name ?? items_snapshot.map(({ name }) => name).join('、'),
      scheduled_date,
      scheduled_time,
      cancel_requested: openCancelRequest(db, id) !== undefined,
    }))

const isLeftBehind = (db: Db, order: OrderRecord) =>
  order.address_snapshot?.id !== undefined && !isAtHome(order, addressOf(db, order))
