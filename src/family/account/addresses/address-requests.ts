import { path, read, readList, write } from '@/core/api/request'
import type {
  AddressSaveBody,
  DefaultRegion,
  ResolvedLocation,
  ServiceAddress,
  VisitLeftBehind,
} from '@/domain/elders/service-address'

const ADDRESSES = '/api/v1/family/addresses'

export const familyAddresses = {
  queryKey: ['family-addresses'],
  queryFn: () => readList<ServiceAddress>(ADDRESSES),
}

/** What a change leaves behind: a booked visit keeps the address with which it was booked. */
type Changed = { visits?: VisitLeftBehind[] }

/** The answer to a save. `areaMatched` is false where no caregiver comes yet. */
type Saved = Changed & { areaMatched?: boolean }

export const saveAddress = (id: number | undefined, body: AddressSaveBody) =>
  id === undefined
    ? write<Saved>(ADDRESSES, { body })
    : write<Saved>(path`${ADDRESSES}/${id}`, { method: 'PUT', body })

export const deleteAddress = ({ id }: ServiceAddress) =>
  write<Changed>(path`${ADDRESSES}/${id}`, { method: 'DELETE' })

export const resolveLocation = (lat: number, lng: number) =>
  read<ResolvedLocation>('/api/v1/location/resolve', {
    method: 'POST',
    body: { lat, lng },
    noRetry: true,
  })

export const fetchDefaultRegion = (cityId: number, point?: { lat: number; lng: number }) =>
  read<DefaultRegion>('/api/v1/regions/default-by-city', { query: { cityId, ...point } })
