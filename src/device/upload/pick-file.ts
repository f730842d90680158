import { getDocumentAsync } from 'expo-document-picker'
import type { PickedFile } from './cos-upload'
import { pickFromAlbum } from './pick-from-album'

/**
 * Lets the user pick a photo. Gives nothing when she picks none, and "denied" when the photo
 * library is closed to the app.
 */
export async function pickPhoto(): Promise<PickedFile | 'denied' | null> {
  const photos = await onceOpen(() => pickFromAlbum({ mediaTypes: ['images'], quality: 0.9 }))
  if (photos === 'denied') return photos
  if (!photos?.[0]) return null
  const { uri, fileSize, fileName, mimeType } = photos[0]
  return { uri, size: fileSize, name: fileName ?? undefined, mimeType: mimeType ?? 'image/jpeg' }
}

export async function pickDocument(type: string): Promise<PickedFile | null> {
  const picked = await onceOpen(() => getDocumentAsync({ type, copyToCacheDirectory: true }))
  if (!picked?.assets?.[0]) return null
  const { uri, size, name, mimeType } = picked.assets[0]
  return { uri, size, name, mimeType }
}

let isOpen = false

/**
 * Opens one picker at a time. A quick second press picks nothing: phones would stack a second
 * picker on the first, or fail.
 */
async function onceOpen<Picked>(open: () => Promise<Picked>) {
  if (isOpen) return undefined
  isOpen = true
  try {
    return await open()
  } finally {
    isOpen = false
  }
}
