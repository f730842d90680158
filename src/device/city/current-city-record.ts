import type { CurrentCityAnswer } from '../location/location-api'
import type { CurrentCity } from './current-city'

/** Stands where a city's name belongs while there is none. */
export const UNNAMED = '定位中'

export function detectedCity(answer: CurrentCityAnswer): CurrentCity {
  const precise = answer.precise === true
  const cityId = answer.city_id ?? null
  return {
    city_id: cityId,
    city_name: answer.city_name || UNNAMED,
    area_id: answer.area_id ?? null,
    area_name: answer.area_name ?? null,
    precise,
    source: answer.source ?? (precise ? 'gps' : 'ip'),
    manual: false,
    supported: answer.supported !== false && cityId !== null,
    degraded: answer.degraded === true,
    locationTrustworthy: answer.locationTrustworthy !== false && precise,
    orgName: answer.org_name ?? null,
    confirmedAt: Date.now(),
  }
}

export const chosenCity = (id: number | null, name: string, isOpened: boolean): CurrentCity => ({
  city_id: id,
  city_name: name,
  area_id: null,
  area_name: null,
  precise: false,
  manual: true,
  supported: isOpened,
  degraded: false,
  orgName: null,
  confirmedAt: Date.now(),
})
