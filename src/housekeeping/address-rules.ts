import { dedupRegionParts, stripAddressRegionPrefix } from '@/core/format/address'
import type { PickedPlace } from '@/device/places/place-requests'
import type { ServiceAddress } from '@/domain/elders/service-address'

export const hasDoorNumber = ({ detail }: ServiceAddress) => /[\d０-９]/.test(detail)

export const contactLine = (address: ServiceAddress) =>
  `${address.contact_name} · ${address.contact_phone}`

export const placeLine = (address: ServiceAddress) =>
  dedupRegionParts(address.province, address.city, address.district).join('') +
  stripAddressRegionPrefix(address.detail, address)

/** Gives what the form of a new address begins with, for a place that was picked nearby. */
export function prefillOf({ lat, lng, ...place }: PickedPlace) {
  const name = place.name.trim()
  const address = place.address.trim()
  const detail = address.includes(name) ? address : `${name} ${address}`.trim()
  return { prefill: '1', lat, lng, detail: detail || undefined }
}
