import { orgs } from '../core/orgs'
import { collection, type Db, type Row } from '../core/store'
import {
  type City,
  cityOf,
  distanceMeters,
  type Point,
  pathOf,
  places,
  surroundingsOf,
} from './geography'

/** A city in which the platform works. Its id is that of its organisation. */
export interface OpenedCity extends Row {
  /** Its division. */
  code: string
  name: string
  /** Who runs it. */
  orgName: string
  /** Its caregivers belong to certified companies, not to the platform. */
  isFranchise?: boolean
  /** The codes of the districts that caregivers come to. */
  districts: string[]
}

/** The part of a district that is served together: a street office's. */
export interface ServiceArea {
  id: number
  name: string
  city: OpenedCity
  district: string
  township: string
}

/** The cities whose instance operates. Only `regions/open-city.ts` writes it. */
export const openedCities = collection<OpenedCity>('opened_cities')

export const sampleCities: OpenedCity[] = [
  {
    id: 1,
    code: '510100',
    name: '成都',
    orgName: '成都分公司',
    districts: ['510104', '510105', '510106', '510107', '510108', '510116'],
  },
  {
    id: 2,
    code: '500000',
    name: '重庆',
    orgName: '重庆分公司',
    isFranchise: true,
    districts: ['500103', '500105', '500106'],
  },
]

/**
 * The areas of a city's served districts. One without known places is an area as a whole. An area
 * keeps its id for good.
 */
export const areasOf = (city: OpenedCity): ServiceArea[] =>
  city.districts.flatMap((district) => {
    const known = places.filter((place) => place.district === district)
    const townships = [...new Set(known.map(({ township }) => township))]
    if (townships.length === 0) {
      const name = `${shortDistrict(pathOf(district).at(-1)?.name ?? '')}片区`
      return [{ id: Number(district) * 100, name, city, district, township: '' }]
    }
    return townships.map((township, index) => ({
      id: Number(district) * 100 + index + 1,
      name: `${township.replace(/(街道|镇)$/, '')}片区`,
      city,
      district,
      township,
    }))
  })

/** "旌阳" of "旌阳区"; names of two characters stay whole. */
const shortDistrict = (name: string) => name.replace(/(?<=..)[区县市]$/, '')

/** The opened city that a division belongs to. */
export function openedAt(db: Db, divisionCode: string) {
  const city = cityOf(divisionCode)
  return city && db(openedCities).find({ code: city.code })
}

/** A city's name as people say it: "成都" of "成都市". */
export const shortName = (city: string) => city.replace(/市$/, '')

/** The name of a city, also of one that has stopped: its records stay readable. */
export function cityNameOf(db: Db, cityId: number | null | undefined) {
  const org = db(orgs).get(cityId ?? 0)
  return org?.level === 'city' ? shortName(org.name) : undefined
}

/** The id of the city that a division belongs to, whether it operates or has stopped. */
export function cityIdAt(db: Db, divisionCode: string) {
  const city = cityOf(divisionCode)
  return city && db(orgs).find({ level: 'city', code: city.code })?.id
}

export interface Served {
  /** What the maps call the city. */
  city: City
  /** Nothing where the platform does not work. */
  opened?: OpenedCity
  /** Nothing where no caregiver comes, though the city may be opened. */
  area?: ServiceArea
}

/** Who serves a point; nothing outside the known world. */
export function servedAt(db: Db, point: Point): Served | undefined {
  const place = surroundingsOf(point)
  const city = place && cityOf(place.district.code)
  if (!city) return undefined
  const opened = db(openedCities).find({ code: city.code })
  if (!opened) return { city }
  // An area's centre counts as one more known place of its district.
  const [centre] = db(orgs)
    .list({ level: 'area', code: place.district.code })
    .flatMap(({ areaId, position }) =>
      position ? { areaId, distance: distanceMeters(position, point) } : [],
    )
    .sort((a, b) => a.distance - b.distance)
  const area = areasOf(opened).find(({ id, district, township }) =>
    centre && centre.distance < place.distance
      ? id === centre.areaId
      : district === place.district.code && township === place.township,
  )
  return { city, opened, area }
}

/** The area of an address of which only the district is known: the first, where it has several. */
export const areaOfDistrict = (db: Db, district: string) => {
  const city = openedAt(db, district)
  return city && areasOf(city).find((area) => area.district === district)
}

/** Where somebody is of whom only the city is known: at its best-known place. */
export function centreOf({ districts }: Pick<OpenedCity, 'districts'>): Point | undefined {
  const centre = places.find(({ district }) => district === districts[0])
  return centre && { lat: centre.lat, lng: centre.lng }
}
