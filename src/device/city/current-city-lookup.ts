import {
  type CurrentCityAnswer,
  fetchCurrentCity,
  getCurrentPositionEx,
} from '../location/location-api'
import type { Position } from '../location/position'

/**
 * The city of the device's position; without one, or when its lookup fails, the city of the network
 * address. Null when neither is known.
 */
export async function findCity(): Promise<CurrentCityAnswer | null> {
  const byAddress = lookUp()
  const position = await takePosition()
  const byPosition = position && (await lookUp(position))
  return byPosition ?? byAddress
}

/**
 * Asks for the city of a position. Null also for an answer that names none: there is none to call
 * "not opened".
 */
async function lookUp(position?: Position) {
  const answer = await fetchCurrentCity(position).catch(() => null)
  return answer?.city_id || answer?.city_name ? answer : null
}

/** Takes a position, at a second try if need be: a slow first fix often makes that quick. */
async function takePosition() {
  const first = await getCurrentPositionEx({ timeoutMs: 5000 })
  if (first.status === 'ok' || first.status === 'denied') return first.coords
  return (await getCurrentPositionEx({ timeoutMs: 2500 })).coords
}
