import {
  getPendingResultAsync,
  type ImagePickerAsset,
  type ImagePickerOptions,
  launchCameraAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker'
import { localStore } from '@/core/storage/local-store'
import { ensurePermissionNoticed } from '@/device/permission-notice'
import { extensionFromMime, type MediaCaptureFile } from '@/device/upload/media-upload'
import { pickFromAlbum } from '@/device/upload/pick-from-album'

export type MediaSource = 'camera' | 'library'
export type MediaKind = 'image' | 'video'

const MAX_SECONDS = 6

/**
 * Takes a photo or a video. Gives nothing when the user gives up, and "denied" when the system
 * keeps camera or album closed. `subject` says what is to be seen on a photo.
 */
export async function pickMedia(
  source: MediaSource,
  kind: MediaKind,
  subject?: string,
): Promise<MediaCaptureFile | 'denied' | null> {
  const options: ImagePickerOptions =
    kind === 'video'
      ? { mediaTypes: ['videos'], quality: 1, videoMaxDuration: MAX_SECONDS }
      : { mediaTypes: ['images'], quality: 0.8 }
  const assets = await (source === 'camera' ? shoot(options, subject) : pickFromAlbum(options))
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

async function shoot(options: ImagePickerOptions, subject = '') {
  await ensurePermissionNoticed('camera')
  if (options.mediaTypes?.includes('videos')) await ensurePermissionNoticed('microphone')
  if (!(await requestCameraPermissionsAsync()).granted) return 'denied'
  const waiting = subject && (await waitingPhoto(subject))
  if (waiting) return waiting
  await localStore.set(SUBJECT_KEY, subject)
  const { assets } = await launchCameraAsync(options)
  await localStore.remove(SUBJECT_KEY)
  return assets ?? []
}

/** Holds the subject while the camera is open. */
const SUBJECT_KEY = 'camera_subject'

/**
 * Gives the photo during which Android ended the app, as it does on weak phones each time: it waits
 * for the next run, and whoever wants the same photo again has taken it already.
 */
async function waitingPhoto(subject: string): Promise<ImagePickerAsset[] | null> {
  if ((await localStore.get(SUBJECT_KEY)) !== subject) return null
  const result = await getPendingResultAsync()
  return result && 'assets' in result ? result.assets : null
}
