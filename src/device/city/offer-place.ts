import { useCurrentCity } from './current-city'
import { type ServiceCity, useHasAddress, useIsCitySettled, useRegion } from './service-city'

/**
 * The place whose offer and prices are shown: where the family is served, and for a visitor without
 * an address the city that was found or chosen, as on the home.
 */
export function useOfferPlace(): Pick<ServiceCity, 'cityId' | 'regionId'> {
  const served = useRegion()
  const hasAddress = useHasAddress()
  const isSettled = useIsCitySettled()
  const { city, status, realCityUnauthorized } = useCurrentCity()
  const isOpened = status === 'ok' && !realCityUnauthorized
  if (hasAddress || !isSettled || !isOpened) return served
  return { cityId: city?.city_id ?? null, regionId: null }
}
