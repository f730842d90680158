import { getDocumentAsync } from 'expo-document-picker'
import { launchImageLibraryAsync, requestMediaLibraryPermissionsAsync } from 'expo-image-picker'
import { ensurePermissionNoticed } from '../permission-notice'
import type { PickedFile } from './cos-upload'

/** Nothing when the user picks none; "denied" when the photo library is closed to the app. */
export async function pickPhoto(): Promise<PickedFile | 'denied' | null> {
  await ensurePermissionNoticed('library')
  if (!(await requestMediaLibraryPermissionsAsync()).granted) return 'denied'
  const { assets } = await launchImageLibraryAsync({ mediaTypes: ['images'], quality: 0.9 })
  const photo = assets?.[0]
  if (!photo) return null
  const { uri, fileSize, fileName, mimeType } = photo
  return { uri, size: fileSize, name: fileName ?? undefined, mimeType: mimeType ?? 'image/jpeg' }
}

export async function pickDocument(type: string): Promise<PickedFile | null> {
  const { assets } = await getDocumentAsync({ type, copyToCacheDirectory: true })
  const document = assets?.[0]
  if (!document) return null
  const { uri, size, name, mimeType } = document
  return { uri, size, name, mimeType }
}
