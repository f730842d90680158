import { Linking } from 'react-native'

/** Hands an address to the operating system; fails when no app takes it. */
export async function openLink(url: string): Promise<void> {
  await Linking.openURL(url)
}
