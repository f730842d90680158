import { chooseFile } from '@/device/upload/choose-file'
import type { MediaCaptureFile } from '@/device/upload/media-upload'
import type { MediaKind, MediaSource } from './pick-media'

/**
 * The types that the backend takes: phones turn their own formats into these when they are asked
 * to.
 */
const TYPES = {
  image: 'image/jpeg,image/png',
  video: 'video/mp4,video/webm,video/quicktime',
}

/** Takes a photo or a video. Browsers ask for no right: the user hands over the one file. */
export async function pickMedia(
  source: MediaSource,
  kind: MediaKind,
): Promise<MediaCaptureFile | null> {
  const file = await chooseFile(TYPES[kind], { fromCamera: source === 'camera' })
  if (!file) return null
  const { name, size, type } = file
  return {
    uri: URL.createObjectURL(file),
    fileName: name,
    mimeType: type || (kind === 'video' ? 'video/mp4' : 'image/jpeg'),
    fileSize: size,
  }
}
