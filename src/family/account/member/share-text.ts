import { Share } from 'react-native'

export async function shareText(message: string) {
  await Share.share({ message })
}
