import { Refusal } from '../core/answer'
import type { Fields } from '../core/body'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { areasOf, centreOf, openedCities, servedAt, shortName } from './cities'
import {
  AT_THE_DOOR_METERS,
  childrenOf,
  cityOf,
  findPlaces,
  type Point,
  pathOf,
  regionNames,
  surroundingsOf,
} from './geography'
import { canGeocode, requirePlaceSearch } from './location-service'

/** The most places that one search answers. */
const SEARCH_LIMIT = 20

/** What anybody may ask about the map: cities, divisions, places and addresses. */
export const lookups: Area = {
  name: 'location-lookups',
  routes(api) {
    api.get('/api/v1/location/current-city', 'public', ({ db, query }) => {
      const point = pointOfQuery(query)
      return (point && cityAt(db, point)) ?? cityOfNetwork(db)
    })

    api.post('/api/v1/location/reverse-geocode', 'public', ({ db, body }) =>
      addressAt(db, pointOfBody(body)),
    )

    api.get('/api/v1/location/poi', 'public', ({ db, query }) => {
      requirePlaceSearch(db)
      const keyword = query.get('keyword')?.trim()
      const region = query.get('region') ?? undefined
      const found = findPlaces({ keyword, region, near: pointOfQuery(query) })
      return {
        items: found.slice(0, SEARCH_LIMIT).map(({ id, name, address, district, lat, lng }) => ({
          id,
          name,
          address: regionNames(district).join('') + address,
          lat,
          lng,
          source: 'poi',
        })),
        ...(keyword && found.length === 0 && { empty: 'not_found' }),
      }
    })

    api.get('/api/v1/regions', 'public', ({ query }) =>
      childrenOf(query.get('parent') ?? 'root').map(
        ({ code, name, level, municipality = false, children = [] }) => ({
          code,
          name,
          level,
          municipality,
          hasChildren: children.length > 0,
        }),
      ),
    )

    api.get('/api/v1/regions/path', 'public', ({ query }) => {
      const code = query.get('code') ?? ''
      const path = pathOf(code).map(({ code, name, level }) => ({ code, name, level }))
      return { ok: path.length > 0, label: regionNames(code).join(' · '), path }
    })

    api.get('/api/v1/auth/cities', 'public', ({ db }) =>
      db(openedCities)
        .list()
        .map(({ id, name, orgName }) => ({ id, name, org_name: orgName })),
    )

    api.get('/api/v1/location/cities', 'public', ({ db }) =>
      db(openedCities)
        .list()
        .map(({ id, name }) => ({ id, name })),
    )

    api.get('/api/v1/auth/cities/geo', 'public', ({ db }) =>
      db(openedCities)
        .list()
        .map(({ id, name, orgName, code }) => {
          const [province, city = province] = regionNames(code)
          return { id, name, org_name: orgName, province, city, county: '' }
        }),
    )

    api.get('/api/v1/catalog/areas', 'public', ({ db }) =>
      db(openedCities)
        .list()
        .flatMap(areasOf)
        .map(({ id, name, city, district }) => ({
          id,
          name,
          city_id: city.id,
          city_name: city.name,
          district_name: pathOf(district).at(-1)?.name,
        })),
    )

    api.get('/api/v1/location/areas', 'public', ({ db, query }) => {
      const city = db(openedCities).get(Number(query.get('cityId')))
      const areas = city ? areasOf(city) : []
      return {
        districts: (city?.districts ?? []).map((code) => ({
          name: pathOf(code).at(-1)?.name,
          areas: areas.flatMap(({ id, name, district }) => (district === code ? { id, name } : [])),
        })),
      }
    })

    api.get('/api/v1/catalog/counties', 'public', ({ db, query }) => {
      const city = db(openedCities).get(Number(query.get('cityId')))
      return (city?.districts ?? []).map((code) => ({
        region_id: Number(code),
        county_name: pathOf(code).at(-1)?.name,
      }))
    })

    api.get('/api/v1/meta/location-quality', 'public', () => ({
      max_acceptable_accuracy_m: 100,
      min_samples: 2,
    }))
  },
  seedsAfter: ['organisation'],
}

/** The city at a point. In an unknown part of the world the network address is asked instead. */
function cityAt(db: Db, point: Point) {
  const served = servedAt(db, point)
  if (!served || !(served.opened || canGeocode(db))) return undefined
  const { city, opened, area } = served
  return {
    city_id: opened?.id ?? null,
    city_name: opened?.name ?? shortName(city.name),
    area_id: area?.id ?? null,
    area_name: area?.name ?? null,
    org_name: opened?.orgName ?? null,
    supported: opened !== undefined,
    precise: true,
    degraded: false,
    locationTrustworthy: true,
    source: 'gps',
    point,
  }
}

/** Every network address leads to the first opened city. */
function cityOfNetwork(db: Db) {
  const city = db(openedCities).find({})
  return {
    city_id: city?.id ?? null,
    city_name: city?.name ?? '',
    area_id: null,
    area_name: null,
    org_name: city?.orgName ?? null,
    supported: city !== undefined,
    precise: false,
    degraded: true,
    locationTrustworthy: false,
    source: 'ip',
    point: city && centreOf(city),
  }
}

function addressAt(db: Db, point: Point) {
  const place = canGeocode(db) || servedAt(db, point)?.opened ? surroundingsOf(point) : undefined
  const city = place && cityOf(place.district.code)
  if (!city) return { formattedAddress: '', addressComponent: {}, ...point }

  const { district, township, nearest, distance } = place
  const province = pathOf(district.code)[0]?.name
  const isThere = distance <= AT_THE_DOOR_METERS
  const street = isThere ? nearest.address : ''
  return {
    formattedAddress:
      regionNames(district.code).join('') + (isThere ? street + nearest.name : township),
    addressComponent: {
      province,
      city: city.name,
      district: district.name,
      township,
      street,
      adcode: district.code,
    },
    ...point,
  }
}

export const pointOfBody = ({ lat, lng }: Fields) => pointOf(lat, lng)

function pointOfQuery(query: URLSearchParams): Point | undefined {
  const lat = query.get('lat')
  const lng = query.get('lng')
  return lat && lng ? pointOf(Number(lat), Number(lng)) : undefined
}

function pointOf(lat: unknown, lng: unknown): Point {
  const isWithin = (value: unknown, limit: number): value is number =>
    typeof value === 'number' && Math.abs(value) <= limit
  if (isWithin(lat, 90) && isWithin(lng, 180)) return { lat, lng }
  throw new Refusal(400, 'BAD_POSITION', '位置坐标不正确')
}
