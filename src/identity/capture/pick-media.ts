import {
  type ImagePickerOptions,
  launchCameraAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker'
import { ensurePermissionNoticed } from '@/device/permission-notice'
import { extensionFromMime, type MediaCaptureFile } from '@/device/upload/media-upload'
import { pickFromAlbum } from '@/device/upload/pick-from-album'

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
  const options: ImagePickerOptions =
    kind === 'video'
      ? { mediaTypes: ['videos'], quality: 1, videoMaxDuration: MAX_SECONDS }
      : { mediaTypes: ['images'], quality: 0.8 }
  const assets = await (source === 'camera' ? shoot(options) : pickFromAlbum(options))
  if (assets === 'denied') return assets
  const [asset] = assets
  if (!asset) return null
  const mimeType = asset.mimeType ?? (kind === 'video' ? 'video/mp4' : 'image/jpeg')
  return {
    uri: asset.uri,
    fileName: asset.fileName ?? `${source}_${Date.now()}${extensionFromMime(mimeType)}`,
    mimeType,
    fileSize: asset.fileSize,
  }
}

async function shoot(options: ImagePickerOptions) {
  await ensurePermissionNoticed('camera')
  if (options.mediaTypes?.includes('videos')) await ensurePermissionNoticed('microphone')
  if (!(await requestCameraPermissionsAsync()).granted) return 'denied'
  return (await launchCameraAsync(options)).assets ?? []
}
