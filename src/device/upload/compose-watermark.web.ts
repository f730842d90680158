import { palette } from '@/core/ui/theme'
import { stampOf } from './watermark-rules'

/**
 * Writes a line of text near a photo's bottom edge. Gives it upright and in its own size, as JPEG.
 */
export async function composeWatermarkBytes(
  bytes: Uint8Array,
  text: string,
): Promise<Uint8Array<ArrayBuffer>> {
  const address = URL.createObjectURL(new Blob([bytes as Uint8Array<ArrayBuffer>]))
  try {
    return await draw(await load(address), text)
  } finally {
    URL.revokeObjectURL(address)
  }
}

async function load(address: string) {
  const image = new Image()
  image.src = address
  await image.decode().catch(() => {
    throw new Error('水印源图解码失败')
  })
  return image
}

async function draw(image: HTMLImageElement, text: string) {
  const { naturalWidth: width, naturalHeight: height } = image
  if (!(width > 0 && height > 0)) throw new Error('水印源图尺寸非法')
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d')
  if (!context) throw new Error('水印画布创建失败')

  // JPEG knows no transparency: without a ground it would turn black.
  context.fillStyle = palette.white
  context.fillRect(0, 0, width, height)
  context.drawImage(image, 0, 0)

  const font = (size: number) => `bold ${size}px sans-serif`
  const { size, left, baseline, stroke } = stampOf(text, { width, height }, (size) => {
    context.font = font(size)
    return context.measureText(text).width
  })
  context.font = font(size)
  context.lineWidth = stroke
  context.lineJoin = 'round'
  context.strokeStyle = palette.watermarkOutline
  context.strokeText(text, left, baseline)
  context.fillStyle = palette.watermark
  context.fillText(text, left, baseline)

  // A canvas that is too large for the browser stays empty, without an error.
  if (context.getImageData(0, 0, 1, 1).data[3] !== 255) throw new Error('水印画布创建失败')
  const jpeg = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.92))
  if (!jpeg) throw new Error('水印画布创建失败')
  return new Uint8Array(await jpeg.arrayBuffer())
}
