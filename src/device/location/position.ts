import gcoord from 'gcoord'

/** A place as everything in the app, the map and the backend names it: GCJ-02, in degrees. */
export type Position = {
  latitude: number
  longitude: number
  /** How well the place is known, in metres, when the platform tells it. */
  accuracy?: number
}

export type PlatformPosition = { latitude: number; longitude: number; accuracy: number | null }

/**
 * Converts a position of the platform: phones and browsers answer in WGS-84, some hundred metres
 * beside the map. This is the one place that does so. Null when the platform gave no usable
 * coordinates.
 */
export function fromPlatform({ latitude, longitude, accuracy }: PlatformPosition): Position | null {
  if (!Number.isFinite(latitude) || !Number.isFinite(longitude)) return null
  const [lng, lat] = gcoord.transform([longitude, latitude], gcoord.WGS84, gcoord.GCJ02)
  return {
    latitude: lat,
    longitude: lng,
    // Phones mark an unknown accuracy with a negative number.
    ...(accuracy !== null && accuracy >= 0 && { accuracy }),
  }
}
