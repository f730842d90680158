import { collection, type Db, type Row } from '../core/store'
import { type City, cityOf, type Point, places, surroundingsOf } from './geography'

/** A city in which the platform works. */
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

/** The areas of a city's served districts. An area keeps its id for good. */
export const areasOf = (city: OpenedCity): ServiceArea[] =>
  city.districts.flatMap((district) => {
    const townships = places.filter((place) => place.district === district)
    return [...new Set(townships.map(({ township }) => township))].map((township, index) => ({
      id: Number(district) * 100 + index + 1,
      name: `${township.replace(/(街道|镇)$/, '')}片区`,
      city,
      district,
      township,
    }))
  })

/** The opened city that a division belongs to. */
export function openedAt(db: Db, divisionCode: string) {
  const city = cityOf(divisionCode)
  return city && db(openedCities).find({ code: city.code })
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
  const area =
    opened &&
    areasOf(opened).find(
      ({ district, township }) => district === place.district.code && township === place.township,
    )
  return { city, opened, area }
}

/** Where somebody is of whom only the city is known: at its best-known place. */
export function centreOf({ districts }: OpenedCity): Point | undefined {
  const centre = places.find(({ district }) => district === districts[0])
  return centre && { lat: centre.lat, lng: centre.lng }
}
