import {
  Accuracy,
  getCurrentPositionAsync,
  getForegroundPermissionsAsync,
  requestForegroundPermissionsAsync,
} from 'expo-location'
import { fromPlatform, type Position } from './position'

/** What the phone permits: "granted", "denied" or "undetermined". */
export async function readPermission(): Promise<string> {
  return (await getForegroundPermissionsAsync()).status
}

export async function askPermission(): Promise<string> {
  return (await requestForegroundPermissionsAsync()).status
}

export async function readPosition(): Promise<Position | null> {
  const { coords } = await getCurrentPositionAsync({
    accuracy: Accuracy.High,
    // Android would ask to switch the location service on at every attempt.
    mayShowUserSettingsDialog: false,
  })
  return fromPlatform(coords)
}
