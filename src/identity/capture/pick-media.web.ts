import type { MediaCaptureFile } from '@/device/upload/media-upload'
import type { MediaKind, MediaSource } from './pick-media'

/** What the backend takes: phones turn their own formats into these when they are asked to. */
const TYPES = {
  image: 'image/jpeg,image/png',
  video: 'video/mp4,video/webm,video/quicktime',
}

/** Browsers ask for no right: the user hands over the one file. Phones open their camera app. */
export function pickMedia(source: MediaSource, kind: MediaKind): Promise<MediaCaptureFile | null> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = TYPES[kind]
    if (source === 'camera') input.setAttribute('capture', 'environment')
    input.oncancel = () => resolve(null)
    input.onchange = () => {
      const file = input.files?.[0]
      if (!file) return resolve(null)
      const { name, size, type } = file
      resolve({
        uri: URL.createObjectURL(file),
        fileName: name,
        mimeType: type || (kind === 'video' ? 'video/mp4' : 'image/jpeg'),
        fileSize: size,
      })
    }
    input.click()
  })
}
