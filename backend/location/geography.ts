import { type Division, isPlaceholder, provinces } from './divisions'
import { placesByDistrict } from './places'

/** A position in degrees, GCJ-02 as everywhere inside the platform. */
export interface Point {
  lat: number
  lng: number
}

export interface Place extends Point {
  id: string
  name: string
  /** "小区", "医院", "公园" … */
  kind: string
  /** The street and the number. */
  address: string
  /** The street office or town. */
  township: string
  /** The code of its district. */
  district: string
}

export interface City {
  code: string
  /** As the division tables have it: "成都市". A municipality is its own city. */
  name: string
}

const pathsByCode = new Map<string, readonly Division[]>()

function walk(divisions: readonly Division[], above: readonly Division[]) {
  for (const division of divisions) {
    const path = [...above, division]
    pathsByCode.set(division.code, path)
    walk(division.children ?? [], path)
  }
}
walk(provinces, [])

export const places: readonly Place[] = Object.entries(placesByDistrict).flatMap(
  ([district, rows]) =>
    rows.map(([township, kind, name, address, lat, lng], index) => ({
      id: `${district}-${index + 1}`,
      name,
      kind,
      address,
      township,
      district,
      lat,
      lng,
    })),
)

/** The divisions from the province down to this one; none for an unknown code. */
export const pathOf = (code: string) => pathsByCode.get(code) ?? []

/** What lies below a division, or the provinces below "root". */
export const childrenOf = (code: string) =>
  code === 'root' ? provinces : (pathOf(code).at(-1)?.children ?? [])

/** The districts of a division; itself when it has none. */
export function districtsOf(code: string): string[] {
  const below = childrenOf(code)
  return below.length > 0 ? below.flatMap((one) => districtsOf(one.code)) : [code]
}

/** The city that a division is or lies in; a municipality's placeholders mean the municipality. */
export function cityOf(divisionCode: string): City | undefined {
  const [province, city] = pathOf(divisionCode)
  return province?.municipality ? province : city
}

/** Names from the province down, without the placeholder that municipalities have for a city. */
export const regionNames = (code: string) =>
  pathOf(code)
    .map(({ name }) => name)
    .filter((name) => !isPlaceholder(name))

const EARTH_DIAMETER = 12_742_000

export function distanceMeters(a: Point, b: Point): number {
  const radians = (degrees: number) => (degrees * Math.PI) / 180
  const chord =
    Math.sin(radians(b.lat - a.lat) / 2) ** 2 +
    Math.cos(radians(a.lat)) * Math.cos(radians(b.lat)) * Math.sin(radians(b.lng - a.lng) / 2) ** 2
  return EARTH_DIAMETER * Math.atan2(Math.sqrt(chord), Math.sqrt(1 - chord))
}

/** As far from a place its address still tells where somebody is. */
export const AT_THE_DOOR_METERS = 300

export interface Surroundings {
  district: Division
  township: string
  /** The nearest place that is known, however far it is. */
  nearest: Place
  /** In metres, to the nearest place. */
  distance: number
}

/**
 * Where a point lies; nothing outside the known districts. Where the boxes of neighbours overlap,
 * the nearest known place decides.
 */
export function surroundingsOf(point: Point): Surroundings | undefined {
  const [found] = byDistance(
    places.filter(({ district }) => isInside(point, district)),
    point,
  )
  const district = found && pathOf(found.place.district).at(-1)
  return (
    district && {
      district,
      township: found.place.township,
      nearest: found.place,
      distance: found.distance,
    }
  )
}

export const districtAt = (point: Point) => surroundingsOf(point)?.district

function isInside({ lat, lng }: Point, districtCode: string) {
  const [south, west, north, east] = pathOf(districtCode).at(-1)?.box ?? [0, 0, 0, 0]
  return lat >= south && lat <= north && lng >= west && lng <= east
}

const byDistance = (from: readonly Place[], point: Point) =>
  from
    .map((place) => ({ place, distance: distanceMeters(place, point) }))
    .sort((a, b) => a.distance - b.distance)

interface Search {
  /** Words that a place's name, kind, address or region must all hold. */
  keyword?: string
  /** Nearest to this point first. */
  near?: Point
  /** The name of a province, city or district that limits the search. */
  region?: string
}

/** As far as "around here" reaches. */
const NEARBY_METERS = 5000

/**
 * The places that fit a search. It finds only what is around the point when it has neither word nor
 * region.
 */
export function findPlaces({ keyword = '', near, region }: Search): Place[] {
  const words = keyword.split(/\s+/).filter(Boolean)
  const fitting = places.filter(({ name, kind, address, township, district }) => {
    const path = pathOf(district).map((division) => division.name)
    const text = [...path, township, address, name, kind].join('')
    return (!region || path.includes(region)) && words.every((word) => text.includes(word))
  })
  if (!near) return words.length > 0 || region ? fitting : []
  return byDistance(fitting, near)
    .filter(({ distance }) => words.length > 0 || region || distance <= NEARBY_METERS)
    .map(({ place }) => place)
}
