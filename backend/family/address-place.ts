import type { ResolvedLocation } from '@/domain/elders/service-address'
import {
  AT_THE_DOOR_METERS,
  cityOf,
  distanceMeters,
  districtAt,
  type Point,
  pathOf,
  places,
  regionNames,
  surroundingsOf,
} from '../location/geography'

/** The distance within which a position and the place that an address names can be the same. */
const SAME_PLACE_METERS = 1000

/**
 * Where an address lies: caregivers check in there, so every known district has a point. The one
 * that a phone sent counts inside the district, unless the text names another place; phones are often not
 * where their owner's parents live.
 */
export function pointOfAddress(
  districtCode: string,
  detail: string,
  sent?: Point,
): Point | undefined {
  const around = places.filter(({ district }) => district === districtCode)
  const named = around.find(
    ({ name, address }) => detail.includes(name) || detail.includes(address),
  )
  const isInside = sent && districtAt(sent)?.code === districtCode
  if (isInside && (!named || distanceMeters(sent, named) <= SAME_PLACE_METERS)) return sent
  const place = named ?? around[0]
  return place && { lat: place.lat, lng: place.lng }
}

/** What an address form can take from a position. */
export function placeAt(point: Point): ResolvedLocation {
  const found = surroundingsOf(point)
  if (!found) return {}
  const { district, township, nearest, distance } = found
  const isThere = distance <= AT_THE_DOOR_METERS
  return {
    ...(isThere && { poi: nearest.name, roadAddress: nearest.address }),
    fullAddress: regionNames(district.code).join('') + township,
    province: pathOf(district.code)[0]?.name,
    city: cityOf(district.code)?.name,
    district: district.name,
    regionCode: district.code,
  }
}
