import type { ProfileChanges } from '@/account/profile-edit'
import { write } from '@/core/api/request'
import { fetchCurrentCity } from '@/device/location/location-api'
import type { MapPoint } from '@/device/places/place-requests'

export const changeProfile = (body: ProfileChanges) =>
  write('/api/v1/caregiver/basic-profile', { method: 'PUT', body })

/** Saves where the caregiver is. Gives false, and saves nothing, in a city without service. */
export async function saveServicePlace({ lat, lng }: MapPoint) {
  const { city_id, area_id = null } = await fetchCurrentCity({ latitude: lat, longitude: lng })
  if (!city_id) return false
  await write('/api/v1/caregiver/location', {
    body: { lat, lng, city_id, area_id, source: 'manual' },
  })
  return true
}
