import { Refusal } from '../core/answer'
import type { Blobs } from '../core/blobs'
import type { Fields } from '../core/body'
import { type Reader, readJson } from '../core/read-body'

export interface SignatureBody extends Fields {
  picture: { hash: string; size: number; type: string }
}

const PREFIX = 'data:image/png;base64,'
const MOST_BYTES = 500_000
const MOST_PIXELS = 4000
const MAGIC = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1')

/** Takes the handwriting out of a request and into the storage: it must be a PNG of some size. */
export const readSignature =
  (blobs: Blobs, field = 'signature'): Reader<SignatureBody> =>
  async (request, now) => {
    const { body, fingerprint } = await readJson(request, now)
    const { [field]: signature, ...fields } = body
    const bytes = pngOf(signature)
    const content = await blobs.save(chunksOf(bytes))
    return { body: { ...fields, picture: { ...content, type: 'image/png' } }, fingerprint }
  }

function pngOf(address: unknown): Buffer {
  const text = typeof address === 'string' && address.startsWith(PREFIX) ? address : ''
  const bytes = Buffer.from(text.slice(PREFIX.length), 'base64')
  const isPng =
    bytes.length > 24 &&
    bytes.subarray(0, 8).equals(MAGIC) &&
    bytes.toString('latin1', 12, 16) === 'IHDR'
  const sides = isPng ? [bytes.readUInt32BE(16), bytes.readUInt32BE(20)] : [0]
  if (sides.some((side) => side < 1 || side > MOST_PIXELS)) {
    throw new Refusal(400, 'BAD_SIGNATURE', '签名图片无效，请重新签名')
  }
  if (bytes.length > MOST_BYTES) throw new Refusal(413, 'SIGNATURE_TOO_LARGE', '签名图片过大')
  return bytes
}

async function* chunksOf(bytes: Buffer) {
  yield bytes
}
