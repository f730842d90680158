import type { MediaCaptureFile } from './media-upload'

/** In pixels: as wide as the widest phone draws a picture. A long one may be as high as it is. */
const WIDEST = 1440

/**
 * Makes a picked picture no wider than phones show it, since each of them loads it: a camera's own
 * file has 18 MB. One that the browser cannot draw, or that would not get smaller, stays as it is, and
 * so do WebP and GIF, which may move.
 */
export async function fitForPhones(file: MediaCaptureFile): Promise<MediaCaptureFile> {
  if (!/^image\/(jpe?g|png)$/.test(file.mimeType)) return file
  const smaller = await drawn(file.uri).catch(() => null)
  if (!smaller || smaller.size >= (file.fileSize ?? 0)) return file
  const ending = smaller.type === 'image/png' ? '.png' : '.jpg'
  return {
    uri: URL.createObjectURL(smaller),
    fileName: file.fileName.replace(/(\.[^.]*)?$/, ending),
    mimeType: smaller.type,
    fileSize: smaller.size,
  }
}

async function drawn(address: string) {
  const image = Object.assign(new Image(), { src: address })
  await image.decode()
  const scale = Math.min(1, WIDEST / image.naturalWidth)
  const width = Math.round(image.naturalWidth * scale)
  const height = Math.round(image.naturalHeight * scale)
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d')
  if (!context) return null
  context.imageSmoothingQuality = 'high'
  context.drawImage(image, 0, 0, width, height)
  // JPEG knows no transparency. A canvas that is too large for the browser is transparent all over.
  const { data } = context.getImageData(0, 0, width, height)
  const isOpaque = data.every((value, at) => at % 4 !== 3 || value === 255)
  if (!isOpaque && !data.some((value) => value > 0)) return null
  return new Promise<Blob | null>((done) =>
    canvas.toBlob(done, isOpaque ? 'image/jpeg' : 'image/png', 0.85),
  )
}
