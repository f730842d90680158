import type { BusinessProfile, BusinessType } from '@/domain/catalog/business-profile'
import { badField, ownOr404 } from '../core/answer'
import type { Account } from '../core/auth'
import type { Fields } from '../core/body'
import { localTime, MINUTE } from '../core/clock'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { refuseOutdated, versionOf } from '../core/versions'
import { picturesOf, signedAddress } from '../files/stored-files'
import { serviceAddresses } from './addresses'
import { answersOf, isBusinessType } from './profile-answers'

interface ProfileRecord extends Row {
  accountId: number
  type: BusinessType
  address_id: number | null
  payload: Fields
  /** The keys of the site's pictures, which whoever comes sees as well. */
  photos?: string[]
  created_at: string
}

export const profiles = collection<ProfileRecord>('business_profiles', ['accountId'])

/** What a save replaces. The addresses of its pictures are signed anew for each answer. */
const toldPart = (profile: ProfileRecord) => pick(profile, ['address_id', 'payload', 'photos'])

const PATH = '/api/v1/family/business-profiles'

export const ownProfile = (db: Db, caller: Account, id: unknown) =>
  ownOr404(db(profiles).get(Number(id)), ({ accountId }) => accountId === caller.id)

/** What a family tells once for all its orders of housekeeping, maternity care or repairs. */
export const businessProfiles: Area = {
  name: 'business-profiles',
  routes(api) {
    api.get(PATH, 'family', (call) => {
      const { db, caller, query } = call
      return db(profiles)
        .list({ accountId: caller.id }, ({ type }) => type === query.get('profileType'))
        .reverse()
        .map((profile): BusinessProfile => {
          const address = db(serviceAddresses).get(profile.address_id ?? 0)
          const photos = (profile.photos ?? []).map((key) => signedAddress(call, key))
          return {
            ...pick(profile, ['id', 'address_id', 'created_at']),
            version: versionOf(toldPart(profile)),
            payload: { ...profile.payload, ...(photos.length > 0 && { photos }) },
            ...(address && pick(address, ['province', 'city', 'district', 'detail'])),
          }
        })
    })

    api.post(PATH, 'family', ({ db, caller, body, now }) => {
      const type = body.profileType
      if (!isBusinessType(type)) throw badField('档案类型不正确')
      const told = toldIn(db, caller, body, { type })
      // Somebody who got no answer saves the same again.
      const first = db(profiles).find(
        { accountId: caller.id, type },
        ({ address_id, payload, photos, created_at }) =>
          now - Date.parse(created_at) < MINUTE &&
          JSON.stringify({ address_id, payload, photos }) === JSON.stringify(told),
      )
      const { id } =
        first ??
        db(profiles).insert({ ...told, accountId: caller.id, type, created_at: localTime(now) })
      return { id }
    })

    api.put(`${PATH}/:id`, 'family', ({ db, caller, params, body, request }) => {
      const profile = ownProfile(db, caller, params.id)
      refuseOutdated(request, toldPart(profile))
      db(profiles).update(profile.id, toldIn(db, caller, body, profile))
      return { id: profile.id }
    })
  },
  seedsAfter: ['service-addresses'],
  seed(db, { now }) {
    const address = db(serviceAddresses).get(1)
    if (!address) return
    db(profiles).insert({
      accountId: address.accountId,
      type: 'housekeeping',
      address_id: address.id,
      payload: {
        houseType: 'apartment',
        area: 86,
        floorCount: 5,
        hasElevator: 'no',
        timePreference: 'morning',
      },
      created_at: localTime(now),
    })
  },
}

type Before = Pick<ProfileRecord, 'type'> & Partial<ProfileRecord>

function toldIn(db: Db, caller: Account, body: Fields, { type, address_id: kept }: Before) {
  const address_id = Number(body.addressId)
  // A profile may keep an address that has been deleted since.
  if (address_id !== kept) {
    ownOr404(db(serviceAddresses).get(address_id), ({ accountId }) => accountId === caller.id)
  }
  const sent = (body.payload ?? {}) as Fields
  const payload = answersOf(type, sent)
  return { address_id, payload, photos: picturesOf(db, caller, sent.photos, 3) }
}
