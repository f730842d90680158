import { Linking } from 'react-native'

/**
 * Leads to where the app's permissions are given. True when it is worth asking for them again at
 * once.
 */
export async function openPermissionSettings(_what?: string): Promise<boolean> {
  await Linking.openSettings().catch(() => {})
  return false
}
