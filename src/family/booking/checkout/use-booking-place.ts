import { useScreenQuery } from '@/core/query/use-screen-query'
import { useOfferPlace } from '@/device/city/offer-place'
import { useServiceCity } from '@/device/city/service-city'
import type { ServiceAddress } from '@/domain/elders/service-address'
import { serviceAreas } from './booking-requests'

interface Place {
  cityId: number | null
  regionId: number | null
}

/**
 * The place whose prices hold: that of the booking's own address, which need not be the one that the
 * family has chosen elsewhere. Catalogue, quote and order all go by it, or they would never agree.
 */
export function useBookingPlace(address: ServiceAddress | undefined): Place {
  const { cityId, regionId, addressId } = useServiceCity()
  const offered = useOfferPlace()
  const isElsewhere = address !== undefined && address.id !== addressId
  const { data: areas } = useScreenQuery({ ...serviceAreas, enabled: isElsewhere })
  const area = isElsewhere ? areas?.find(({ id }) => id === address.area_id) : undefined
  if (!address) return offered
  const county = Number(address.region_code) || null
  if (area) return { cityId: area.city_id, regionId: county }
  // The order goes by the address's own code, also when the city's counties could not be read.
  return { cityId, regionId: (!isElsewhere && cityId && county) || regionId }
}
