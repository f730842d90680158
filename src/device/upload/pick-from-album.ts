import {
  type ImagePickerAsset,
  type ImagePickerOptions,
  launchImageLibraryAsync,
  requestMediaLibraryPermissionsAsync,
  UIImagePickerPreferredAssetRepresentationMode,
} from 'expo-image-picker'
import { Platform } from 'react-native'
import { ensurePermissionNoticed } from '../permission-notice'

/**
 * Lets the user pick photos or films. Gives none when she picks none, and "denied" when the photo
 * library is closed to the app.
 */
export async function pickFromAlbum(
  options: ImagePickerOptions,
): Promise<ImagePickerAsset[] | 'denied'> {
  await ensurePermissionNoticed('library')
  if (!(await requestMediaLibraryPermissionsAsync()).granted) return 'denied'
  const { assets } = await launchImageLibraryAsync({
    ...options,
    // iPhones keep photos as HEIC, which neither the backend nor most browsers read.
    preferredAssetRepresentationMode: UIImagePickerPreferredAssetRepresentationMode.Compatible,
  })
  return (assets ?? []).map(Platform.OS === 'android' ? asWritten : (asset) => asset)
}

/**
 * Names a photo after what it is now: Android writes all but PNG anew as JPEG, and still tells the
 * type and the name of the original.
 */
function asWritten(asset: ImagePickerAsset): ImagePickerAsset {
  if (asset.type !== 'image' || asset.mimeType === 'image/png') return asset
  const fileName = asset.fileName?.replace(/(\.\w+)?$/, '.jpg')
  return { ...asset, fileName, mimeType: 'image/jpeg' }
}
