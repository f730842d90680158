import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'
import { distanceMeters, type Point } from '../location/geography'
import { sampleHospitals } from './sample-hospitals'

interface Certificate {
  cert_type: string
  cert_no_masked: string
  /** Without an end, it holds for good. */
  valid_until: string | null
  status: string
}

/** A contracted institution whose staff carry out medical care. */
export interface Hospital extends Row, Point {
  name: string
  level: string
  address: string
  cityId: number
  /** The code of its district. */
  regionId: number
  /** Its staff come to the home. */
  canDispatch: boolean
  certs: Certificate[]
  /** It has passed the review of its qualifications. */
  isQualified: boolean
}

const hospitals = collection<Hospital>('hospitals')

export const medicalProviders: Area = {
  name: 'medical-providers',
  routes(api) {
    // The county's own hospitals first, then by distance; without a position, the county decides.
    api.get('/api/v1/catalog/medical-care/providers', 'public', ({ db, query }) => {
      const inCity = db(hospitals).list({ cityId: Number(query.get('cityId')) })
      const regionId = Number(query.get('regionId'))
      const here = pointOf(query)
      const providers = inCity
        .filter(({ isQualified }) => isQualified)
        .map((hospital) => ({ hospital, distance: here ? distanceMeters(here, hospital) : 0 }))
        .sort(
          (a, b) =>
            Number(b.hospital.regionId === regionId) - Number(a.hospital.regionId === regionId) ||
            a.distance - b.distance,
        )
        .map(({ hospital, distance }) => ({
          orgId: hospital.id,
          name: hospital.name,
          hospitalLevel: hospital.level,
          address: hospital.address,
          distanceText: here ? distanceText(distance) : '',
          canDispatch: hospital.canDispatch,
          certs: hospital.certs,
        }))
      const isUnqualified = inCity.length > 0 && providers.length === 0
      return { providers, emptyReason: isUnqualified ? 'no_qualified' : null }
    })
  },
  seed(db) {
    for (const hospital of sampleHospitals) db(hospitals).insert(hospital)
  },
}

function pointOf(query: URLSearchParams): Point | undefined {
  const [lat, lng] = [Number(query.get('lat')), Number(query.get('lng'))]
  return lat && lng ? { lat, lng } : undefined
}

const distanceText = (metres: number) =>
  metres < 1000 ? `距您${Math.round(metres)}米` : `距您${(metres / 1000).toFixed(1)}公里`
