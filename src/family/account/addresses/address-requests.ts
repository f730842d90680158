import { api } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import type {
  AddressSaveBody,
  DefaultRegion,
  ResolvedLocation,
  ServiceAddress,
} from '@/domain/elders/service-address'

const ADDRESSES = '/api/v1/family/addresses'
const pathOf = (id: number) => `${ADDRESSES}/${encodeURIComponent(id)}`

export const familyAddresses = {
  queryKey: ['family-addresses'],
  queryFn: async () => safeArray<ServiceAddress>(await api(ADDRESSES)),
}

/** `areaMatched` is false where no caregiver comes yet. */
export const saveAddress = ({ id, body }: { id?: number; body: AddressSaveBody }) =>
  api<{ areaMatched?: boolean } | null>(id === undefined ? ADDRESSES : pathOf(id), {
    method: id === undefined ? 'POST' : 'PUT',
    body,
  })

export const deleteAddress = (id: number) => api(pathOf(id), { method: 'DELETE' })

export const resolveLocation = (lat: number, lng: number) =>
  api<ResolvedLocation | null>('/api/v1/location/resolve', {
    method: 'POST',
    body: { lat, lng },
    noRetry: true,
  })

type Point = { lat: number; lng: number }

export function fetchDefaultRegion(cityId: number, point?: Point) {
  const near = point ? `&lat=${point.lat}&lng=${point.lng}` : ''
  return api<DefaultRegion | null>(`/api/v1/regions/default-by-city?cityId=${cityId}${near}`)
}
