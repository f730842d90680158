import { Share } from 'react-native'

export async function openShareSheet(message: string) {
  await Share.share({ message })
}
