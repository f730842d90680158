import {
  type CurrentCityAnswer,
  fetchCurrentCity,
  getCurrentPositionEx,
} from '../location/location-api'

/**
 * The city of the device's position; without one, or when its lookup fails, the city of the network
 * address. Null when neither is known.
 */
export async function findCity(): Promise<CurrentCityAnswer | null> {
  const byAddress = fetchCurrentCity().catch(() => null)
  const position = await takePosition()
  const byPosition = position && (await fetchCurrentCity(position).catch(() => null))
  return byPosition ?? byAddress
}

/** A slow first fix often makes a second one quick. */
async function takePosition() {
  const first = await getCurrentPositionEx({ timeoutMs: 5000 })
  if (first.status === 'ok' || first.status === 'denied') return first.coords
  return (await getCurrentPositionEx({ timeoutMs: 2500 })).coords
}
