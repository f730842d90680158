import { getDocumentAsync } from 'expo-document-picker'
import { launchImageLibraryAsync, requestMediaLibraryPermissionsAsync } from 'expo-image-picker'
import { ensurePermissionNoticed } from '../permission-notice'
import type { PickedFile } from './cos-upload'

/**
 * Lets the user pick a photo. Gives nothing when she picks none, and "denied" when the photo
 * library is closed to the app.
 */
export async function pickPhoto(): Promise<PickedFile | 'denied' | null> {
  await ensurePermissionNoticed('library')
  if (!(await requestMediaLibraryPermissionsAsync()).granted) return 'denied'
  const photo = await pickOne(() =>
    launchImageLibraryAsync({ mediaTypes: ['images'], quality: 0.9 }),
  )
  if (!photo) return null
  const { uri, fileSize, fileName, mimeType } = photo
  return { uri, size: fileSize, name: fileName ?? undefined, mimeType: mimeType ?? 'image/jpeg' }
}

export async function pickDocument(type: string): Promise<PickedFile | null> {
  const document = await pickOne(() => getDocumentAsync({ type, copyToCacheDirectory: true }))
  if (!document) return null
  const { uri, size, name, mimeType } = document
  return { uri, size, name, mimeType }
}

let isOpen = false

/**
 * Opens one picker at a time. A quick second press picks nothing: phones would stack a second
 * picker on the first, or fail.
 */
async function pickOne<Asset>(open: () => Promise<{ assets: Asset[] | null }>) {
  if (isOpen) return undefined
  isOpen = true
  try {
    return (await open()).assets?.[0]
  } finally {
    isOpen = false
  }
}
