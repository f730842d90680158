import { hasBegun, isAccepted, isAhead, isOver } from '@/core/status/order-status'
import type { VisitLeftBehind } from '@/domain/elders/service-address'
import { cityIdOf } from '../caregiver/standing'
import type { Db } from '../core/store'
import { type FamilyAddress, serviceAddresses } from '../family/addresses'
import { openCancelRequest } from './cancel-request-record'
import { takeBackOrder } from './caregiver-moves'
import { moveOrder } from './order-moves'
import { type OrderRecord, serviceOrders, visitTime } from './order-record'
import { doorNow } from './weekly-visits'

/** What leads a caregiver to the door, and whom she calls there. */
const DOOR = ['detail', 'region_code', 'contact_name', 'contact_phone'] as const

const isToCome = (order: OrderRecord) => !isOver(order) && !hasBegun(order)

/** The visits to come that were ordered to an address, in the order in which they were booked. */
const visitsTo = (db: Db, { id, accountId }: FamilyAddress) =>
  db(serviceOrders).list(
    { accountId },
    (order) => isToCome(order) && order.address_snapshot?.id === id,
  )

/**
 * Sends the next visit of a running package to the changed address. The platform has planned it by
 * itself, and nobody has agreed to the old door as long as no caregiver has accepted.
 */
export function followAddress(db: Db, address: FamilyAddress, now: number) {
  for (const order of visitsTo(db, address)) {
    const isPlanned = order.series && isAhead(order) && !isAccepted(order)
    const changes = isPlanned && doorNow(db, order)
    if (!changes) continue
    const by = address.accountId
    const next = moveOrder(db, order, 'followAddress', { now, by, changes })!
    const { caregiver_id, city_id } = next
    if (caregiver_id !== undefined && cityIdOf(db, caregiver_id) !== city_id) {
      takeBackOrder({ db, now, order: next }, by)
    }
  }
}

/**
 * A family's visits that still go to an address as it was before it was changed or deleted, the next
 * one first.
 */
export const visitsLeftBehind = (db: Db, accountId: number): VisitLeftBehind[] =>
  db(serviceOrders)
    .list({ accountId }, (order) => isToCome(order) && goesToOldDoor(db, order))
    .sort((a, b) => visitTime(a) - visitTime(b))
    .map(({ id, package_name, items_snapshot, scheduled_date, scheduled_time }) => ({
      id,
      title: package_name ?? items_snapshot.map(({ name }) => name).join('、'),
      scheduled_date,
      scheduled_time,
      cancel_requested: openCancelRequest(db, id) !== undefined,
    }))

function goesToOldDoor(db: Db, { address_snapshot: old }: OrderRecord) {
  if (old?.id === undefined) return false
  const address = db(serviceAddresses).get(old.id)
  return !address || DOOR.some((fact) => old[fact] !== address[fact])
}
