import { Redirect } from 'expo-router'
import { IS_CAREGIVER } from '@/core/flavor'
import { PlaceholderScreen } from './placeholder-screen'

/** "/" is the family home; the caregiver app opens with the hall. */
export function PlaceholderHome() {
  return IS_CAREGIVER ? <Redirect href="/hall" /> : <PlaceholderScreen />
}
