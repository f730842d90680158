import { hasBegun, isOver } from '@/core/status/order-status'
import type { Db } from '../core/store'
import { areaAt, type FamilyAddress, pointOf, serviceAddresses } from '../family/addresses'
import { districtAt } from '../location/geography'
import { type OrderRecord, serviceOrders } from './order-record'
import { addressSnapshot } from './served-people'

export const isToCome = (order: OrderRecord) => !isOver(order) && !hasBegun(order)

/** Whether a visit goes to the home that an address is now, and not to the one before a move. */
export const isAtHome = ({ address_snapshot: door }: OrderRecord, home?: FamilyAddress) =>
  home !== undefined && (door?.moves ?? 0) === (home.moves ?? 0)

/** The visits to come that were ordered to an address, in the order in which they were booked. */
export const visitsTo = (db: Db, { id, accountId }: FamilyAddress) =>
  db(serviceOrders).list(
    { accountId },
    (order) => isToCome(order) && order.address_snapshot?.id === id,
  )

/** Tells the visits to a home what has been corrected: its text, its point, whom to call there. */
export function correctVisits(db: Db, home: FamilyAddress) {
  for (const order of visitsTo(db, home).filter((one) => isAtHome(one, home))) {
    db(serviceOrders).update(order.id, { address_snapshot: addressSnapshot(home) })
  }
}

/** Gives a door that is on no map its point: the one where the first caregiver who served there was. */
export function placeDoor(db: Db, order: OrderRecord) {
  const { arrival = 'manual' } = order.whereabouts ?? {}
  const home = db(serviceAddresses).get(order.address_snapshot?.id ?? 0)
  if (arrival === 'manual' || !home || pointOf(home) || !isAtHome(order, home)) return
  const { region_code } = home
  if (districtAt(arrival)?.code !== region_code) return
  const placed = { lat: arrival.lat, lng: arrival.lng, ...areaAt(db, region_code, arrival) }
  correctVisits(db, db(serviceAddresses).update(home.id, placed))
}
