import type { IncomingMessage } from 'node:http'
import { Refusal } from '../../core/answer'
import { trimmedText } from '../../core/body'
import { type Reader, readJson } from '../../core/read-body'

const MOST_MS = 6000
const MOST_BYTES = 512 * 1024
const MOST_REDIRECTS = 4

type Page = { status: number; location?: string; html: string }
type Get = (address: URL, signal: AbortSignal) => Promise<Page>
type Preview = { title: string; image: string }

/** A handler never waits: the page is fetched while the body is read. */
export const readLinkedPage: Reader<Preview> = async (request, now) => {
  const { body, fingerprint } = await readJson(request, now)
  return { body: await previewOf(trimmedText(body.url)), fingerprint }
}

const failed = (message: string) => new Refusal(400, 'FETCH_FAILED', message)

function webAddress(text: string, base?: URL) {
  const address = URL.canParse(text, base?.href) ? new URL(text, base) : undefined
  return address && /^https?:$/.test(address.protocol) ? address : undefined
}

/** The title and the cover that a page gives for itself; "" for what it lacks. */
export async function previewOf(link: string, get: Get = getPublic): Promise<Preview> {
  const stop = new AbortController()
  const timer = setTimeout(() => stop.abort(), MOST_MS)
  try {
    let address = webAddress(link)
    for (let step = 0; step <= MOST_REDIRECTS; step++) {
      if (!address) throw failed('链接需以 http:// 或 https:// 开头')
      // One text for all: why it failed would tell what stands inside our own network.
      const page = await get(address, stop.signal).catch(() => undefined)
      if (page?.status === 200) return await previewIn(page.html, address)
      if (!page?.location) break
      address = webAddress(page.location, address)
    }
    throw failed('无法访问该链接（仅支持公网网页），请手动填写标题与封面')
  } finally {
    clearTimeout(timer)
  }
}

/** One request, which follows no redirect. The agent checks the very address that it connects to. */
async function getPublic(address: URL, signal: AbortSignal): Promise<Page> {
  const { useAgent: agentFor } = await import('request-filtering-agent')
  const { get } = await (address.protocol === 'https:' ? import('node:https') : import('node:http'))
  const options = { agent: agentFor(address.href), signal, headers: { accept: 'text/html' } }
  const answer = await new Promise<IncomingMessage>((resolve, reject) =>
    get(address.href, options, resolve).on('error', reject),
  )
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of answer) {
    chunks.push(chunk)
    size += chunk.length
    if (size >= MOST_BYTES) break
  }
  const bytes = Buffer.concat(chunks)
  const declared = `${answer.headers['content-type']} ${bytes.toString('latin1', 0, 1024)}`
  const html = new TextDecoder(/charset=["']?gb/i.test(declared) ? 'gbk' : 'utf-8').decode(bytes)
  return { status: answer.statusCode ?? 0, location: answer.headers.location, html }
}

async function previewIn(html: string, address: URL): Promise<Preview> {
  const { Parser } = await import('htmlparser2')
  const metas = new Map<string | undefined, string | undefined>()
  let heading = ''
  let place: 'before' | 'title' | 'after' = 'before'
  new Parser({
    onopentag(tag, { property, name, content }) {
      if (tag === 'meta' && !metas.has(property ?? name)) metas.set(property ?? name, content)
      if (tag === 'title' && place === 'before') place = 'title'
    },
    ontext(text) {
      if (place === 'title') heading += text
    },
    onclosetag(tag) {
      if (tag === 'title') place = 'after'
    },
  }).end(html)
  const image = metas.get('og:image')?.trim()
  return {
    title: (metas.get('og:title') || heading).trim().slice(0, 200),
    image: (image && webAddress(image, address)?.href) || '',
  }
}
