import type { Bitmap } from 'jimp'
import { Refusal } from '../core/answer'
import type { Blobs } from '../core/blobs'
import type { StoredFile } from '../files/stored-files'

/** By the names under which the web page's head links them. iOS rounds its icon itself. */
const ICONS = {
  favicon: { side: 64, isRounded: true },
  installed: { side: 192, isRounded: true },
  touch: { side: 180, isRounded: false },
}
const CORNER = 0.22
const MOST_BYTES = 10 * 1024 * 1024
/** A small file can unpack to a picture that fills the memory. */
const MOST_MEGAPIXELS = 17

export type Icons = Record<string, Pick<StoredFile, 'hash' | 'size'>>

interface Format {
  mime: string
  decode(bytes: Buffer, limits: object): Bitmap | Promise<Bitmap>
}

const unfit = (message: string) => new Refusal(400, 'BAD_ICON', message)

/** Draws every size from an uploaded picture. Its bytes say what it is, not its declared type. */
export async function renderIcons(blobs: Blobs, { hash, size }: StoredFile): Promise<Icons> {
  if (size > MOST_BYTES) throw unfit('图标不能超过 10MB')
  const bytes = size ? await new Response(blobs.read(hash, 0, size - 1)).arrayBuffer() : undefined
  const source = await decode(Buffer.from(bytes ?? new ArrayBuffer(0)))
  const icons: Icons = {}
  for (const [name, { side, isRounded }] of Object.entries(ICONS)) {
    const icon = source.clone().cover({ w: side, h: side })
    if (isRounded) roundCorners(icon.bitmap.data, side)
    icons[name] = await blobs.save(once(await icon.getBuffer('image/png')))
  }
  return icons
}

async function decode(bytes: Buffer) {
  const isPng = bytes.length > 24 && bytes.toString('latin1', 0, 4) === '\x89PNG'
  if (!isPng && bytes.toString('hex', 0, 3) !== 'ffd8ff') throw unfit('图标仅支持 PNG / JPG 图片')
  if (isPng && bytes.readUInt32BE(16) * bytes.readUInt32BE(20) > MOST_MEGAPIXELS * 1e6) {
    throw unfit('图片尺寸过大，建议使用 1024×1024 的图片')
  }
  // Slow to load, and seldom needed.
  const { Jimp, defaultFormats } = await import('jimp')
  const type = isPng ? 'image/png' : 'image/jpeg'
  const formats: Format[] = defaultFormats.map((make) => make())
  const format = formats.find(({ mime }) => mime === type)!
  try {
    return Jimp.fromBitmap(await format.decode(bytes, { maxResolutionInMP: MOST_MEGAPIXELS }))
  } catch {
    throw unfit('图片已损坏或尺寸过大，请更换后重试')
  }
}

/** Fades the RGBA pixels outside the rounded square, with a soft edge of one pixel. */
function roundCorners(pixels: Buffer, side: number) {
  const radius = side * CORNER
  const beyond = (at: number) => Math.max(0, Math.abs(at + 0.5 - side / 2) - (side / 2 - radius))
  for (let at = 0; at < side * side; at++) {
    const inside = radius + 0.5 - Math.hypot(beyond(at % side), beyond(Math.floor(at / side)))
    pixels[at * 4 + 3] = Math.round(pixels[at * 4 + 3]! * Math.min(1, Math.max(0, inside)))
  }
}

async function* once(bytes: Uint8Array) {
  yield bytes
}
