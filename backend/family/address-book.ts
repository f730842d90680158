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
import type { Db } from '../core/store'
import { servedAt } from '../location/cities'
import { cityOf, districtAt, pathOf, regionNames } from '../location/geography'
import { pointOfBody } from '../location/lookups'
import { refuseOtherRegion } from '../location/named-region'
import { followAddress, visitsLeftBehind } from '../orders/moved-home'
import { placeAt, pointOfAddress } from './address-place'
import { ADDRESS_FACTS, areaAt, type FamilyAddress, serviceAddresses } from './addresses'
import { sampleAddresses } from './sample-addresses'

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

    api.put('/api/v1/family/addresses/:id', 'family', ({ db, now, caller, params, body }) => {
      const { id } = ownOr404(addressOf(db, params.id), ({ accountId }) => accountId === caller.id)
      const address = db(serviceAddresses).update(id, fieldsOf(db, body))
      followAddress(db, address, now)
      return { id, areaMatched: address.area_id !== null }
    })

    api.delete('/api/v1/family/addresses/:id', 'family', ({ db, caller, params }) => {
      const address = ownOr404(addressOf(db, params.id), ({ accountId }) => accountId === caller.id)
      db(serviceAddresses).remove(address.id)
      return { ok: true }
    })

    api.get('/api/v1/family/visits-left-behind', 'family', ({ db, caller }) =>
      visitsLeftBehind(db, caller.id),
    )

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
