import { launchImageLibraryAsync, requestMediaLibraryPermissionsAsync } from 'expo-image-picker'
import { ensurePermissionNoticed } from '@/device/permission-notice'

export interface PickedPhoto {
  uri: string
  mimeType?: string
}

/**
 * Lets the user pick photos. Gives none when she picks none, and "denied" when the photo library is
 * closed to the app.
 */
export async function pickPhotos(most: number): Promise<PickedPhoto[] | 'denied'> {
  await ensurePermissionNoticed('library')
  if (!(await requestMediaLibraryPermissionsAsync()).granted) return 'denied'
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: ['images'],
    allowsEditing: false,
    quality: 0.8,
    allowsMultipleSelection: true,
    selectionLimit: most,
  })
  return assets ?? []
}
