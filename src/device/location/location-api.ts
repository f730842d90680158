import { read, readList, write } from '@/core/api/request'
import { ensurePermissionNoticed } from '../permission-notice'
import type { Position } from './position'
import {
  getLocationPoint,
  type LocationPoint,
  requestForegroundPermission,
  type SamplingOptions,
} from './sampler'

export type PositionResult =
  | Omit<Extract<LocationPoint, { status: 'ok' }>, 'accuracy'>
  | { status: 'denied' | 'timeout' | 'unavailable'; coords?: undefined }

/** The city of a point, or of the caller's network address. */
export type CurrentCityAnswer = {
  city_id: number | null
  city_name: string
  area_id: number | null
  area_name: string | null
  /** Whether the city was found from a position of the device. */
  precise: boolean
  source?: string
  /** False when the platform does not serve the city. */
  supported?: boolean
  /** Whether only a coarse answer was possible. */
  degraded?: boolean
  locationTrustworthy?: boolean
  org_name?: string | null
  /** Where the server takes the caller to be. */
  point?: { lat: number; lng: number } | null
}

/** A city that is opened for service. */
export type PlatformCity = { id: number; name: string; org_name: string | null }
export type PlatformCityGeo = PlatformCity & { province: string; city: string; county: string }

export type ReverseGeocodeAnswer = {
  formattedAddress?: string
  /** Here, or below. */
  city?: string
  district?: string
  addressComponent?: {
    province?: string
    city?: string
    district?: string
    township?: string
    adcode?: string
  }
}

/** What a caller may know of a position already. */
type KnownPoint = { latitude: number; longitude: number; accuracy?: number | null }

export async function getCurrentPositionEx(options?: SamplingOptions): Promise<PositionResult> {
  const point = await getLocationPoint(options)
  if (point.status !== 'ok') return { status: point.status }
  const { accuracy: _, ...result } = point
  return result
}

export async function getCurrentPosition(): Promise<Position | null> {
  return (await getLocationPoint()).coords ?? null
}

export const getCurrentLocation = () => getCurrentPosition()

export async function requestLocationPermission(): Promise<boolean> {
  await ensurePermissionNoticed('location')
  return (await requestForegroundPermission().catch(() => null)) === 'granted'
}

/**
 * Asks for the city of a point. Without one the server answers for the caller's network address.
 */
export function fetchCurrentCity(point?: KnownPoint | null): Promise<CurrentCityAnswer> {
  const query = isPoint(point)
    ? { lat: point.latitude.toFixed(6), lng: point.longitude.toFixed(6) }
    : {}
  return read<CurrentCityAnswer>('/api/v1/location/current-city', { query, noRetry: true })
}

export async function reverseGeocode(lat: number, lng: number): Promise<string | null> {
  return (await askPlace({ lat, lng }))?.formattedAddress || null
}

export function reverseGeocodeDetail(
  lat: number,
  lng: number,
  { accuracy = null, source = null }: { accuracy?: number | null; source?: string | null } = {},
): Promise<ReverseGeocodeAnswer | null> {
  return askPlace({ lat, lng, accuracy, source })
}

const askPlace = (body: object) =>
  read<ReverseGeocodeAnswer>('/api/v1/location/reverse-geocode', {
    method: 'POST',
    body,
  }).catch(() => null)

export const fetchPlatformCities = () => readList<PlatformCity>('/api/v1/auth/cities')
export const fetchPlatformCitiesGeo = () => readList<PlatformCityGeo>('/api/v1/auth/cities/geo')

/** Tells the backend where a caregiver is. Gives false when nothing was reported. */
export function reportCaregiverLocation(point?: KnownPoint | null): Promise<boolean> {
  return accepted(async () => {
    const position = await positionFrom(point)
    const { point: snapped, city_id, area_id } = await fetchCurrentCity(position)
    if (!snapped || city_id == null) return false
    await post('/api/v1/caregiver/location', {
      lat: snapped.lat,
      lng: snapped.lng,
      city_id,
      area_id: area_id ?? null,
      accuracy: position?.accuracy ?? null,
      ts: Date.now(),
      source: position?.source ?? 'ip',
    })
    return true
  })
}

/** Tells the backend where a family member is. Gives false when nothing was reported. */
export function reportFamilyLocation(point?: KnownPoint | null): Promise<boolean> {
  return accepted(async () => {
    const position = await positionFrom(point)
    if (!position) return false
    await post('/api/v1/family/location', {
      lat: Number(position.latitude.toFixed(6)),
      lng: Number(position.longitude.toFixed(6)),
      accuracy: position.accuracy ?? null,
      city: null,
      source: position.source,
    })
    return true
  })
}

const FAIL_TEXTS: Record<string, string> = { denied: '用户拒绝定位授权', timeout: '定位超时' }

/** Tells the backend where a login or a registration took place, also when that is not known. */
export function reportAuthLocation(scene: 'login' | 'register'): Promise<boolean> {
  return accepted(async () => {
    const point = await getLocationPoint()
    const { latitude = null, longitude = null, accuracy = null } = point.coords ?? {}
    const place = point.coords
      ? await reverseGeocodeDetail(point.coords.latitude, point.coords.longitude, {
          accuracy,
          source: 'gps',
        })
      : null
    const area = place?.addressComponent
    await post('/api/v1/auth/location-report', {
      scene,
      province: area?.province ?? null,
      city: area?.city ?? null,
      district: area?.district ?? null,
      township: area?.township ?? null,
      adcode: area?.adcode ?? null,
      detail: place?.formattedAddress ?? null,
      lat: latitude,
      lng: longitude,
      accuracy,
      source: 'gps',
      ...(point.status !== 'ok' && { failReason: FAIL_TEXTS[point.status] ?? point.failReason }),
      occurredAt: new Date().toISOString(),
      ip: null,
      userAgent: globalThis.navigator?.userAgent?.slice(0, 120) ?? null,
    })
    return true
  })
}

const post = (path: string, body: object) => write(path, { body })

const accepted = (report: () => Promise<boolean>) => report().catch(() => false)

/**
 * The position to report. A point without its accuracy is not good enough: a fresh one takes its
 * place.
 */
async function positionFrom(known?: KnownPoint | null) {
  if (isPoint(known) && typeof known.accuracy === 'number') return { ...known, source: 'unknown' }
  const point = await getLocationPoint()
  return point.status === 'ok' ? { ...point.coords, source: point.source } : null
}

const isPoint = (point?: KnownPoint | null): point is KnownPoint =>
  Number.isFinite(point?.latitude) && Number.isFinite(point?.longitude)

/** The distance of two points in metres. */
export function calculateDistance(lat1: number, lng1: number, lat2: number, lng2: number): number {
  const radians = (degrees: number) => (degrees * Math.PI) / 180
  const a =
    Math.sin(radians(lat2 - lat1) / 2) ** 2 +
    Math.cos(radians(lat1)) * Math.cos(radians(lat2)) * Math.sin(radians(lng2 - lng1) / 2) ** 2
  return 12_742_000 * Math.atan2(Math.sqrt(a), Math.sqrt(1 - a))
}

type Degrees = number | string | null | undefined

/**
 * The distance in kilometres, from values as records hold them: null when one of them is missing.
 */
export function haversineKm(lat1: Degrees, lng1: Degrees, lat2: Degrees, lng2: Degrees) {
  const metres = calculateDistance(degrees(lat1), degrees(lng1), degrees(lat2), degrees(lng2))
  return Number.isFinite(metres) ? metres / 1000 : null
}

const degrees = (value: Degrees) =>
  value == null || String(value).trim() === '' ? Number.NaN : Number(value)

export function formatDistance(metres: number): string {
  if (!Number.isFinite(metres) || metres < 0) return '--'
  return metres < 1000 ? `${Math.round(metres)} m` : `${(metres / 1000).toFixed(1)} km`
}
