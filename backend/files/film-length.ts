import type { Blobs } from '../core/blobs'

type Saved = { hash: string; size: number }

/** How many seconds a stored film plays: 0 when its file does not tell, nothing when it is no film. */
export async function filmSeconds(blobs: Blobs, file: Saved) {
  const stated = await headerSeconds(blobs, file)
  if (stated > 0) return stated
  const stream = blobs.read(file.hash, 0, file.size - 1)
  try {
    const { parseWebStream } = await import('music-metadata')
    const { format } = await parseWebStream(stream, { size: file.size }, { duration: true })
    if (!format.hasVideo && !format.trackInfo.some((track) => track.video)) return undefined
    return format.duration ?? 0
  } catch {
    return undefined
  } finally {
    await stream.cancel().catch(() => {})
  }
}

const MOST_BOXES = 64

/** What an MP4 says in its box "mvhd". The library goes by the sound: a silent film has no length there. */
async function headerSeconds(blobs: Blobs, { hash, size }: Saved) {
  for (let at = 0, boxes = 0; at + 40 <= size && boxes < MOST_BOXES; boxes++) {
    const box = Buffer.from(await new Response(blobs.read(hash, at, at + 39)).arrayBuffer())
    const name = box.toString('latin1', 4, 8)
    if (name === 'mvhd') {
      const isWide = box[8] === 1
      const ticks = isWide ? Number(box.readBigUInt64BE(32)) : box.readUInt32BE(24)
      return ticks / (box.readUInt32BE(isWide ? 28 : 20) || Infinity)
    }
    const length = box.readUInt32BE(0)
    at += name === 'moov' ? 8 : length === 1 ? Number(box.readBigUInt64BE(8)) : length
  }
  return 0
}
