import {
  type CurrentCityAnswer,
  fetchCurrentCity,
  getCurrentPositionEx,
} from '../location/location-api'
import type { Position } from '../location/position'
import { isPermitted } from '../location/sampler'

/**
 * The city of the device's position; without one, or when its lookup fails, the city of the network
 * address. Null when neither is known. Whoever has refused to tell the position is asked for it
 * again only when she `wants` to be found.
 */
export async function findCity(wants: boolean): Promise<CurrentCityAnswer | null> {
  const byAddress = lookUp()
  const position = wants || !hasRefused || (await isPermitted()) ? await takePosition() : undefined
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

let hasRefused = false

/** Takes a position, at a second try if need be: a slow first fix often makes that quick. */
async function takePosition() {
  const first = await getCurrentPositionEx({ timeoutMs: 5000 })
  hasRefused = first.status === 'denied'
  if (first.status === 'ok' || first.status === 'denied') return first.coords
  return (await getCurrentPositionEx({ timeoutMs: 2500 })).coords
}
