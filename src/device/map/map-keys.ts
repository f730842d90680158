import type { Role } from '@/core/logins/saved-logins'

// Build settings. Without them a plain map of our own takes the service's place.
const MAP_KEYS = {
  family: process.env.EXPO_PUBLIC_MAP_KEY_FAMILY ?? '',
  caregiver: process.env.EXPO_PUBLIC_MAP_KEY_CAREGIVER ?? '',
}

export const getMapKey = (role: Role) => (role === 'family' ? MAP_KEYS.family : MAP_KEYS.caregiver)
