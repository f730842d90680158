import { Refusal } from './answer'

export type Fields = Record<string, unknown>

/** Reads a request's body before its handler runs. */
export type Reader<Body> = (request: Request) => Promise<{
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
  if (typeof body !== 'object' || body === null || Array.isArray(body)) {
    throw new Refusal(400, 'BAD_JSON', '请求提交失败：参数格式不正确，请重试')
  }
  return { body: body as Fields, fingerprint: text }
}

async function readText(request: Request, limit: number): Promise<string> {
  const reader = request.body?.getReader()
  const chunks: Uint8Array[] = []
  let size = 0
  while (reader) {
    const { done, value } = await reader.read()
    if (done) break
    size += value.length
    if (size > limit) throw new Refusal(413, 'BODY_TOO_LARGE', '提交的内容过大')
    chunks.push(value)
  }
  return Buffer.concat(chunks).toString('utf8')
}

/** A text field that must be there. */
export function textField(body: Fields, name: string): string {
  const value = body[name]
  if (typeof value === 'string' && value.trim()) return value
  throw new Refusal(400, 'BAD_FIELD', `参数 ${name} 缺失或格式不正确`)
}
