import { Accuracy, getCurrentPositionAsync } from 'expo-location'
import type { PlatformPosition } from './position'

/** Where the phone says it is. Fails when its location service is off. */
export async function readFix(): Promise<PlatformPosition | null> {
  return (await getCurrentPositionAsync({ accuracy: Accuracy.High })).coords
}
