import { path, read, readList, write } from '@/core/api/request'
import type {
  AddressSaveBody,
  DefaultRegion,
  ResolvedLocation,
  ServiceAddress,
} from '@/domain/elders/service-address'

export const familyAddresses = {
  queryKey: ['family-addresses'],
  queryFn: () => readList<ServiceAddress>('/api/v1/family/addresses'),
}

/** The answer to a save. `areaMatched` is false where no caregiver comes yet. */
type Saved = { areaMatched?: boolean }

export const saveAddress = (id: number | undefined, body: AddressSaveBody) =>
  id === undefined
    ? write<Saved>('/api/v1/family/addresses', { body })
    : write<Saved>(path`/api/v1/family/addresses/${id}`, { method: 'PUT', body })

export const deleteAddress = ({ id }: ServiceAddress) =>
  write(path`/api/v1/family/addresses/${id}`, { method: 'DELETE' })

export const resolveLocation = (lat: number, lng: number) =>
  read<ResolvedLocation>('/api/v1/location/resolve', {
    method: 'POST',
    body: { lat, lng },
    noRetry: true,
  })

export const fetchDefaultRegion = (cityId: number, point?: { lat: number; lng: number }) =>
  read<DefaultRegion>('/api/v1/regions/default-by-city', { query: { cityId, ...point } })
