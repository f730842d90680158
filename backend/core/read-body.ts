import { Refusal } from './answer'
import type { Caller } from './auth'
import type { Fields } from './body'

/** Reads a request's body before its handler runs; `now` is the backend's time. */
export type Reader<Body> = (
  request: Request,
  now: number,
  caller?: Caller,
) => Promise<{
  body: Body
  /** Equal for two requests with the same content. */
  fingerprint: string
}>

const JSON_LIMIT = 1_000_000

/** A JSON object; an empty body counts as an empty one. */
export const readJson: Reader<Fields> = async (request) => {
  const text = await readText(request, JSON_LIMIT)
  let body: unknown
  try {
    body = JSON.parse(text || '{}')
  } catch {
    body = undefined
  }
  if (typeof body !== 'object' || body === null || Array.isArray(body) || !isPlain(body)) {
    throw new Refusal(400, 'BAD_JSON', '请求提交失败：参数格式不正确，请重试')
  }
  return { body: body as Fields, fingerprint: text }
}

const MOST_LEVELS = 32

/**
 * Handlers pass any value to `String` and `Number`. Both throw on an object that brings a
 * `toString` of its own, and run out of stack on one that is nested deeply enough.
 */
function isPlain(value: unknown, level = 0): boolean {
  if (typeof value !== 'object' || value === null) return true
  return (
    level < MOST_LEVELS &&
    Object.entries(value).every(
      ([name, inner]) => !(name in Object.prototype) && isPlain(inner, level + 1),
    )
  )
}

/** The parts of a multipart form of at most `limit` bytes. They are held in memory. */
export async function readForm(request: Request, limit: number) {
  const bytes = await readBytes(request, limit)
  const type = request.headers.get('content-type') ?? ''
  try {
    const form = await new Response(bytes, { headers: { 'content-type': type } }).formData()
    const parts = form as unknown as Iterable<[string, string | File]>
    return Object.fromEntries(parts) as Record<string, string | File | undefined>
  } catch {
    throw new Refusal(400, 'BAD_FORM', '请求提交失败：参数格式不正确，请重试')
  }
}

const readText = async (request: Request, limit: number) =>
  (await readBytes(request, limit)).toString('utf8')

async function readBytes(request: Request, limit: number): Promise<Buffer<ArrayBuffer>> {
  const chunks: Uint8Array[] = []
  for await (const chunk of chunksOf(request, limit)) chunks.push(chunk)
  return Buffer.concat(chunks)
}

/** A body as it comes in; it is refused once it is longer than `limit`. */
export async function* chunksOf({ body }: Pick<Request, 'body'>, limit: number) {
  const reader = body?.getReader()
  let size = 0
  while (reader) {
    const { done, value } = await reader.read().catch(() => {
      throw new Refusal(400, 'BODY_CUT_OFF', '请求提交失败：网络中断，请重试')
    })
    if (done) return
    size += value.length
    if (size > limit) throw new Refusal(413, 'BODY_TOO_LARGE', '提交的内容过大')
    yield value
  }
}
