import {
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
  requestMediaLibraryPermissionsAsync,
} from 'expo-image-picker'
import { ensurePermissionNoticed } from '@/device/permission-notice'
import { extensionFromMime, type MediaCaptureFile } from '@/device/upload/media-upload'

export type MediaSource = 'camera' | 'library'
export type MediaKind = 'image' | 'video'

const MAX_SECONDS = 6

/**
 * Takes a photo or a video. Gives nothing when the user gives up, and "denied" when the system
 * keeps camera or album closed.
 */
export async function pickMedia(
  source: MediaSource,
  kind: MediaKind,
): Promise<MediaCaptureFile | 'denied' | null> {
  await ensurePermissionNoticed(source)
  if (source === 'camera' && kind === 'video') await ensurePermissionNoticed('microphone')
  const [ask, launch] =
    source === 'camera'
      ? [requestCameraPermissionsAsync, launchCameraAsync]
      : [requestMediaLibraryPermissionsAsync, launchImageLibraryAsync]
  if (!(await ask()).granted) return 'denied'

  const { assets } = await launch(
    kind === 'video'
      ? { mediaTypes: ['videos'], quality: 1, videoMaxDuration: MAX_SECONDS }
      : { mediaTypes: ['images'], quality: 0.8 },
  )
  const asset = assets?.[0]
  if (!asset) return null
  const mimeType = asset.mimeType ?? (kind === 'video' ? 'video/mp4' : 'image/jpeg')
  return {
    uri: asset.uri,
    fileName: asset.fileName ?? `${source}_${Date.now()}${extensionFromMime(mimeType)}`,
    mimeType,
    fileSize: asset.fileSize,
  }
}
