import type { Blobs } from '../core/blobs'

/** How long a stored sound plays; nothing when its file does not tell, as a browser's does not. */
export async function secondsOf(blobs: Blobs, { hash, size }: { hash: string; size: number }) {
  const stream = blobs.read(hash, 0, size - 1)
  try {
    // The parsers are loaded here, so that nobody waits for them but those who end a service.
    const { parseWebStream } = await import('music-metadata')
    const { duration } = (await parseWebStream(stream, { size }, { duration: true })).format
    return duration && Number.isFinite(duration) ? Math.round(duration) : undefined
  } catch {
    return undefined
  } finally {
    await stream.cancel().catch(() => {})
  }
}
