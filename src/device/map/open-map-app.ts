import { Linking } from 'react-native'

/** False when no installed app takes the address. */
export async function openMapApp(address: string): Promise<boolean> {
  if (!(await Linking.canOpenURL(address))) return false
  await Linking.openURL(address)
  return true
}
