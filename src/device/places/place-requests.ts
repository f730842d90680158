import { read } from '@/core/api/request'

export type MapPoint = { lat: number; lng: number }

/** A place that the user has picked. */
export type PickedPlace = MapPoint & { name: string; address: string }

/** One answer of the place search. */
export type PoiItem = {
  id: string | number
  name?: string | null
  address?: string | null
  lat: number | string
  lng: number | string
  /** "reverse-grid" for what comes from the addresses around a point. */
  source?: string
}

type PoiAnswer = { items?: PoiItem[]; notice?: unknown; empty?: string }

type Search = { keyword: string; centre?: MapPoint; region: string }

export async function searchPlaces({ keyword, centre, region }: Search) {
  const answer = await read<PoiAnswer>('/api/v1/location/poi', {
    query: { keyword, lat: centre?.lat, lng: centre?.lng, region },
    noRetry: true,
  })
  return {
    places: Array.isArray(answer.items) ? answer.items : [],
    notice: typeof answer.notice === 'string' ? answer.notice : '',
    isUnknown: answer.empty === 'not_found',
  }
}

type AddressAnswer = {
  formattedAddress?: string
  addressComponent?: { township?: string; street?: string }
  lat?: number | string | null
  lng?: number | string | null
}

/** What stands at a point; nothing when the map knows no address there. */
export async function fetchPlaceAt(point: MapPoint): Promise<PickedPlace | undefined> {
  const answer = await read<AddressAnswer>('/api/v1/location/reverse-geocode', {
    method: 'POST',
    body: point,
    noRetry: true,
  })
  const name = answer.formattedAddress?.trim()
  if (!name) return undefined
  const { township = '', street = '' } = answer.addressComponent ?? {}
  const address = [...new Set([township, street].map((part) => part?.trim()))].join('')
  return {
    name,
    address: address || name,
    lat: Number(answer.lat ?? point.lat),
    lng: Number(answer.lng ?? point.lng),
  }
}
