import { Answer } from '../core/answer'
import type { Blobs } from '../core/blobs'
import type { StoredFile } from './stored-files'

/** Types that a browser shows without running anything in them. */
const HARMLESS =
  /^(image\/(jpeg|png|gif|webp|heic|heif|avif|bmp)|(audio|video)\/[\w.+-]+|application\/pdf)$/

interface Options {
  /** The request's Range header: players ask for pieces. */
  range: string | null
  download: boolean
}

/** A file as the answer of a handler. */
export class FileAnswer extends Answer {
  private readonly content: () => ReadableStream<Uint8Array> | null

  constructor(
    blobs: Pick<Blobs, 'read'>,
    file: Pick<StoredFile, 'hash' | 'size' | 'type'>,
    { range, download }: Options,
  ) {
    const { hash, size, type } = file
    const piece = pieceOf(range, size)
    const [start, end] = piece || [0, size - 1]
    const status = piece === null ? 416 : piece ? 206 : 200
    super(status, undefined, {
      'accept-ranges': 'bytes',
      'cache-control': 'private, max-age=300',
      'content-type': type,
      'x-content-type-options': 'nosniff',
      'content-disposition': download || !HARMLESS.test(type) ? 'attachment' : 'inline',
      'content-length': String(status === 416 ? 0 : end - start + 1),
      ...(status === 206 && { 'content-range': `bytes ${start}-${end}/${size}` }),
      ...(status === 416 && { 'content-range': `bytes */${size}` }),
    })
    this.content = () => (status === 416 || size === 0 ? null : blobs.read(hash, start, end))
  }

  override toResponse() {
    return new Response(this.content(), { status: this.status, headers: this.headers })
  }
}

/** First and last byte of the piece asked for; undefined for the whole, null for none of it. */
export function pieceOf(range: string | null, size: number): [number, number] | null | undefined {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(range ?? '') ?? []
  if (!first && !last) return undefined
  const start = first ? Number(first) : Math.max(0, size - Number(last))
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1
  return start <= end ? [start, end] : null
}
