import { hasBegun, isOver } from '@/core/status/order-status'
import type { Db } from '../core/store'
import { regionOf } from '../family/address-place'
import { areaAt, type FamilyAddress, pointOf, serviceAddresses } from '../family/addresses'
import { saysSame } from '../family/same-words'
import { AT_THE_DOOR_METERS, distanceMeters, districtAt } from '../location/geography'
import { type OrderRecord, placeOfOrder, serviceOrders } from './order-record'
import { addressSnapshot } from './served-people'

export const isToCome = (order: OrderRecord) => !isOver(order) && !hasBegun(order)

type Door = Pick<FamilyAddress, 'region_code' | 'detail'>

/** Whether a visit goes to the home that an address names, and not to one that the family has left. */
export const isAtHome = ({ address_snapshot: door }: OrderRecord, home?: Door) =>
  home !== undefined &&
  door?.region_code === home.region_code &&
  saysSame(door.detail ?? '', home.detail, regionOf(home.region_code))

/** The address that a visit was ordered to, or the one under which its family wrote that home anew. */
export const addressOf = (db: Db, order: OrderRecord) =>
  db(serviceAddresses).get(order.address_snapshot?.id ?? 0) ??
  db(serviceAddresses).find({ accountId: order.accountId }, (home) => isAtHome(order, home))

/** The visits to come of an address, in the order in which they were booked. */
export const visitsTo = (db: Db, { id, accountId }: FamilyAddress) =>
  db(serviceOrders).list(
    { accountId },
    (order) => isToCome(order) && addressOf(db, order)?.id === id,
  )

/**
 * The home that an address was before it was changed. A family that takes a move back names the door to
 * which its visits still go.
 */
export function homeNamed(db: Db, old: FamilyAddress, told: Door): FamilyAddress {
  const visit = visitsTo(db, old).find((one) => isAtHome(one, told))
  return visit ? { ...old, ...told, lat: null, lng: null, ...placeOfOrder(visit) } : old
}

/**
 * Gives the visits to a home what has been corrected: its text, its point, whom to call there. `was` is
 * the same home as its address named it before. Answers the visits as they were.
 */
export function correctVisits(db: Db, home: FamilyAddress, was = home) {
  const visits = visitsTo(db, home).filter((one) => isAtHome(one, home) || isAtHome(one, was))
  for (const { id } of visits) {
    db(serviceOrders).update(id, { address_snapshot: addressSnapshot(home) })
  }
  return visits
}

/** Care that begins at a hospital, or goes out with the elder. */
const AWAY = /院|诊|陪同|外出|户外|代|采购/

/**
 * Gives a door that is on no map its point: where the first caregiver who served there came and left. At
 * one end alone she may still have been on her way.
 */
export function placeDoor(db: Db, order: OrderRecord) {
  if (order.items_snapshot.some(({ name }) => AWAY.test(name))) return
  const { arrival = 'manual', departure = 'manual' } = order.whereabouts ?? {}
  const home = addressOf(db, order)
  if (arrival === 'manual' || departure === 'manual') return
  const isOnePlace = distanceMeters(arrival, departure) <= AT_THE_DOOR_METERS
  if (!isOnePlace || !home || pointOf(home) || !isAtHome(order, home)) return
  const { region_code } = home
  if (districtAt(arrival)?.code !== region_code) return
  const placed = { lat: arrival.lat, lng: arrival.lng, ...areaAt(db, region_code, arrival) }
  correctVisits(db, db(serviceAddresses).update(home.id, placed))
}
