import { Refusal } from './answer'
import type { Caller } from './auth'

export type Fields = Record<string, unknown>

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

/** A text field that must be there. */
export function textField(body: Fields, name: string): string {
  const value = body[name]
  if (typeof value === 'string' && value.trim()) return value
  throw new Refusal(400, 'BAD_FIELD', `参数 ${name} 缺失或格式不正确`)
}

/** A text that may be missing: whatever is no text counts as an empty one. */
export const trimmedText = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

/** A text that is kept whole or not at all: cut off, it might lose what matters most. */
export function limitedText(value: unknown, most: number, label: string) {
  const text = trimmedText(value)
  if (text.length > most) throw new Refusal(400, 'TOO_LONG', `${label}不能超过${most}字`)
  return text
}

/** A text that may not be empty. It is kept whole or refused. */
export function requiredText(value: unknown, most: number, label: string) {
  const text = limitedText(value, most, label)
  if (!text) throw new Refusal(400, 'BAD_FIELD', `请填写${label}`)
  return text
}

/** A setting's whole number. A refusal names its field. */
export function wholeField(value: unknown, least: number, most: number, label: string) {
  if (typeof value === 'number' && Number.isInteger(value) && value >= least && value <= most) {
    return value
  }
  throw new Refusal(400, 'BAD_FIELD', `${label} 须为 ${least} 到 ${most} 之间的整数`)
}

/** A setting's switch: taken for off, a missing one would stop a service. */
export function switchField(value: unknown, label: string) {
  if (typeof value === 'boolean') return value
  throw new Refusal(400, 'BAD_FIELD', `${label} 须为开或关`)
}
