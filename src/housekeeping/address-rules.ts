import { dedupRegionParts, stripAddressRegionPrefix } from '@/core/format/address'
import type { PickedPlace } from '@/device/places/place-requests'
import type { ServiceAddress } from '@/domain/elders/service-address'

export const hasDoorNumber = ({ detail }: ServiceAddress) => /[\d０-９]/.test(detail)

export const contactLine = (address: ServiceAddress) =>
  `${address.contact_name} · ${address.contact_phone}`

export const placeLine = (address: ServiceAddress) =>
  dedupRegionParts(address.province, address.city, address.district).join('') +
  stripAddressRegionPrefix(address.detail, address)

/** The id of the address that the family has chosen; null without one, undefined until known. */
type Chosen = number | null | undefined

/** The address that a form begins with: the family's choice, and only without one the default. */
export const firstAddress = (addresses: ServiceAddress[], chosen: Chosen) =>
  chosen === undefined
    ? undefined
    : (addresses.find(({ id }) => id === chosen) ??
      addresses.find(({ is_default }) => is_default) ??
      addresses[0])

/** Without a choice, an address that somebody can be sent to comes before the default one. */
export const addressToBook = (addresses: ServiceAddress[], chosen: Chosen) =>
  addresses.some(({ id }) => id === chosen)
    ? firstAddress(addresses, chosen)
    : (firstAddress(addresses.filter(hasDoorNumber), chosen) ?? firstAddress(addresses, chosen))

/** Gives what the form of a new address begins with, for a place that was picked nearby. */
export function prefillOf({ lat, lng, ...place }: PickedPlace) {
  const name = place.name.trim()
  const address = place.address.trim()
  const detail = address.includes(name) ? address : `${name} ${address}`.trim()
  return { prefill: '1', lat, lng, detail: detail || undefined }
}
