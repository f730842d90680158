import { Linking } from 'react-native'

/** Opens the map's app. Gives false when no installed one takes the address. */
export async function openMapApp(address: string): Promise<boolean> {
  if (!(await Linking.canOpenURL(address))) return false
  await Linking.openURL(address)
  return true
}
