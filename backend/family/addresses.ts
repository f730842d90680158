import type {
  DefaultRegion,
  ResolvedLocation,
  ServiceAddress,
} from '@/domain/elders/service-address'
import { ownOr404, Refusal } from '../core/answer'
import { accounts } from '../core/auth'
import { type Fields, requiredText, textField } from '../core/body'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { saysAll } from '../core/repeats'
import { collection, type Db, type Row } from '../core/store'
import { areaOfDistrict, servedAt } from '../location/cities'
import { cityOf, districtAt, type Point, pathOf, regionNames } from '../location/geography'
import { pointOfBody } from '../location/lookups'
import { refuseOtherRegion } from '../location/named-region'
import { placeAt, pointOfAddress } from './address-place'
import { sampleAddresses } from './sample-addresses'

export interface FamilyAddress extends Row {
  accountId: number
  contact_name: string
  contact_phone: string
  /** Community, building, unit and door. */
  detail: string
  /** The code of the district. */
  region_code: string
  province: string | null
  city: string | null
  district: string | null
  /** The service area; null where no caregiver comes. */
  area_id: number | null
  area_name: string | null
  lat: number | null
  lng: number | null
  floor_count: number | null
  has_elevator: 'yes' | 'no' | null
  /** "none", "free", or anything else for paid parking. */
  parking: string | null
}

export const serviceAddresses = collection<FamilyAddress>('service_addresses', [
  'accountId',
  'city',
])

/** What its family reads of an address, and what an order keeps of it. */
export const ADDRESS_FACTS = [
  'id',
  'contact_name',
  'contact_phone',
  'detail',
  'region_code',
  'province',
  'city',
  'district',
  'area_id',
  'area_name',
  'lat',
  'lng',
  'floor_count',
  'has_elevator',
  'parking',
] as const

/** Where families want to be served. */
export const addresses: Area = {
  name: 'service-addresses',
  routes(api) {
    api.get('/api/v1/family/addresses', 'family', ({ db, caller }) =>
      db(serviceAddresses)
        .list({ accountId: caller.id })
        .map(
          (address, at): ServiceAddress => ({
            ...pick(address, ADDRESS_FACTS),
            is_default: at === 0,
          }),
        ),
    )

    api.post('/api/v1/family/addresses', 'family', ({ db, caller, body }) => {
      const fields = { ...fieldsOf(db, body), accountId: caller.id }
      const { id } =
        db(serviceAddresses).find({ accountId: caller.id }, (one) => saysAll(one, fields)) ??
        db(serviceAddresses).insert(fields)
      return { id, areaMatched: fields.area_id !== null }
    })

    api.put('/api/v1/family/addresses/:id', 'family', ({ db, caller, params, body }) => {
      const { id } = ownOr404(addressOf(db, params.id), ({ accountId }) => accountId === caller.id)
      const fields = fieldsOf(db, body)
      db(serviceAddresses).update(id, fields)
      return { id, areaMatched: fields.area_id !== null }
    })

    api.delete('/api/v1/family/addresses/:id', 'family', ({ db, caller, params }) => {
      const { id } = ownOr404(addressOf(db, params.id), ({ accountId }) => accountId === caller.id)
      db(serviceAddresses).remove(id)
      return { ok: true }
    })

    api.post(
      '/api/v1/location/resolve',
      'signed-in',
      ({ body }): ResolvedLocation => placeAt(pointOfBody(body)),
    )

    // The district of a city that a position lies in. Nothing speaks for one of them without a
    // position.
    api.get('/api/v1/regions/default-by-city', 'public', ({ db, query }): DefaultRegion => {
      const lat = Number(query.get('lat') ?? Number.NaN)
      const lng = Number(query.get('lng'))
      if (Number.isNaN(lat)) return { ok: false }
      const point = pointOfBody({ lat, lng })
      const district = districtAt(point)
      const isInCity = servedAt(db, point)?.opened?.id === Number(query.get('cityId'))
      if (!district || !isInCity) return { ok: false }
      const { code } = district
      return { ok: true, regionCode: code, regionLabel: regionNames(code).join(' · ') }
    })
  },
  seedsAfter: ['login'],
  seed(db) {
    const family = db(accounts).find({ role: 'family', phone: '13800000001' })
    if (!family) return
    for (const address of sampleAddresses) {
      db(serviceAddresses).insert({ ...address, accountId: family.id })
    }
  },
}

/** Every known district has places, and so its addresses have a point. Others go by the district. */
function areaAt(db: Db, district: string, point: Point | undefined) {
  const area = point ? servedAt(db, point)?.area : areaOfDistrict(db, district)
  return { area_id: area?.id ?? null, area_name: area?.name ?? null }
}

/**
 * Gives each address in a city its place anew, after the city has opened or stopped or an area has
 * moved.
 */
export function placeAddressesAnew(db: Db, cityCode: string) {
  const inCity = db(serviceAddresses).list((one) => cityOf(one.region_code)?.code === cityCode)
  for (const { id, region_code, lat, lng } of inCity) {
    const point = lat !== null && lng !== null ? { lat, lng } : undefined
    db(serviceAddresses).update(id, areaAt(db, region_code, point))
  }
}

const addressOf = (db: Db, id: string | undefined) => db(serviceAddresses).get(Number(id))

/** The district's code says where an address lies: names sent beside it may be those of another. */
function fieldsOf(db: Db, body: Fields): Omit<FamilyAddress, 'id' | 'accountId'> {
  const { floorCount, hasElevator, parking } = body
  const path = pathOf(textField(body, 'regionCode'))
  const district = path.at(-1)
  if (!district || district.children?.length) throw new Refusal(400, 'BAD_REGION', '请选择省市区县')
  const detail = requiredText(body.detail, 200, '详细地址')
  refuseOtherRegion(detail, regionNames(district.code), body)
  const hasPoint = typeof body.lat === 'number' && typeof body.lng === 'number'
  const point = pointOfAddress(district.code, detail, hasPoint ? pointOfBody(body) : undefined)
  return {
    contact_name: requiredText(body.contactName, 50, '联系人'),
    contact_phone: requiredText(body.contactPhone, 30, '联系电话'),
    detail,
    region_code: district.code,
    province: path[0]?.name ?? null,
    city: cityOf(district.code)?.name ?? null,
    district: district.name,
    ...areaAt(db, district.code, point),
    lat: point?.lat ?? null,
    lng: point?.lng ?? null,
    floor_count: typeof floorCount === 'number' ? floorCount : null,
    has_elevator: hasElevator === 'yes' || hasElevator === 'no' ? hasElevator : null,
    parking: typeof parking === 'string' ? parking.slice(0, 20) : null,
  }
}
