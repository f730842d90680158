import {
  CameraType,
  launchCameraAsync,
  requestCameraPermissionsAsync,
  UIImagePickerControllerQualityType,
} from 'expo-image-picker'
import { extensionFromMime, type MediaCaptureFile } from '@/device/upload/media-upload'
import type { LivePicture, SelfieWish } from './selfie'

/**
 * Records one video with the front camera. Gives nothing when the user gives up, and "denied"
 * without the right.
 */
export async function recordSelfie(wish: SelfieWish): Promise<MediaCaptureFile | 'denied' | null> {
  if (!(await requestCameraPermissionsAsync()).granted) return 'denied'
  if (wish.signal.aborted) return null
  const { assets } = await launchCameraAsync({
    mediaTypes: ['videos'],
    cameraType: CameraType.front,
    quality: 1,
    // The size in which browsers record too. An iPhone's finest is too large for a phone's line.
    videoQuality: UIImagePickerControllerQualityType.VGA640x480,
    videoMaxDuration: wish.maxSeconds,
  })
  const asset = assets?.[0]
  if (!asset) return null
  const mimeType = asset.mimeType ?? 'video/mp4'
  return {
    uri: asset.uri,
    fileName: asset.fileName ?? `${wish.name}_${Date.now()}${extensionFromMime(mimeType)}`,
    mimeType,
    fileSize: asset.fileSize,
  }
}

/** Shows nothing: the system's camera has a picture of its own. */
export const SelfieMirror = (_: { picture: LivePicture }) => null
