import { maskedAccount } from '../core/masks'
import { orgs } from '../core/orgs'
import type { Area } from '../core/platform'
import { regions } from '../core/regions'
import { servedAt } from '../location/cities'
import { distanceMeters, type Point } from '../location/geography'
import { certsInForce, isQualified } from './institution-certs'
import { servesItsCity } from './service-area'

/** A hospital whose position is not known comes last. */
const FAR = Number.MAX_SAFE_INTEGER

export const medicalProviders: Area = {
  name: 'medical-providers',
  routes(api) {
    // The first one is taken by whoever does not choose: one whose staff come to the home. Then the
    // county's own, then by distance; without a position in the city, the county decides: a daughter far
    // away books for her father's home.
    api.get('/api/v1/catalog/medical-care/providers', 'public', ({ db, query, now }) => {
      const cityId = Number(query.get('cityId'))
      const isOpened = db(regions).find({ cityId, isEnabled: true }) !== undefined
      const inCity = db(orgs).list(
        { level: 'hospital', cityId },
        (hospital) => isOpened && servesItsCity(db, hospital),
      )
      const county = query.get('regionId')
      const point = pointOf(query)
      const here = point && servedAt(db, point)?.opened?.id === cityId ? point : undefined
      const providers = inCity
        .filter(({ id, provider }) => provider && isQualified(db, id, now))
        .map((hospital) => ({
          hospital,
          distance: here && hospital.position ? distanceMeters(here, hospital.position) : FAR,
        }))
        .sort(
          (a, b) =>
            Number(b.hospital.provider?.canDispatch) - Number(a.hospital.provider?.canDispatch) ||
            Number(b.hospital.code === county) - Number(a.hospital.code === county) ||
            a.distance - b.distance,
        )
        .map(({ hospital, distance }) => ({
          orgId: hospital.id,
          name: hospital.name,
          hospitalLevel: hospital.hospitalLevel ?? '',
          address: hospital.address ?? '',
          distanceText: distance === FAR ? '' : distanceText(distance),
          canDispatch: hospital.provider?.canDispatch,
          certs: certsInForce(db, hospital.id, now).map(({ certType, certNo, validUntil }) => ({
            cert_type: certType,
            cert_no_masked: certNo ? maskedAccount(certNo) : '',
            valid_until: validUntil ? `${validUntil}T23:59:59+08:00` : null,
            status: '已核验',
          })),
        }))
      const isUnqualified = inCity.length > 0 && providers.length === 0
      return { providers, emptyReason: isUnqualified ? 'no_qualified' : null }
    })
  },
}

function pointOf(query: URLSearchParams): Point | undefined {
  const lat = Number(query.get('lat'))
  const lng = Number(query.get('lng'))
  return lat && lng ? { lat, lng } : undefined
}

const distanceText = (metres: number) =>
  metres < 1000 ? `距您${Math.round(metres)}米` : `距您${(metres / 1000).toFixed(1)}公里`
