import { BASE } from '@/core/api/api'
import { localStore } from '@/core/storage/local-store'
import type { CatalogItem } from '@/domain/catalog/catalog-item'

export interface ServiceCategory {
  id: number
  name: string
  items_count: number
}

export interface ServicesCatalog {
  categories: ServiceCategory[]
  items: CatalogItem[]
}

const COPY = 'family:services:catalog:v2'
const TIMEOUT = 10_000

/** What the device keeps of the last load, if it can be read. */
export async function readCopy(): Promise<ServicesCatalog | null> {
  try {
    const copy = JSON.parse((await localStore.get(COPY)) ?? 'null')
    return Array.isArray(copy?.categories) && Array.isArray(copy.items) ? copy : null
  } catch {
    return null
  }
}

/** False where the device keeps nothing. */
export const saveCopy = (catalog: ServicesCatalog) =>
  localStore.set(COPY, JSON.stringify(catalog)).then(
    () => true,
    () => false,
  )

/**
 * The whole catalogue. With a copy, items are sent only when they are others than those that `tag`
 * names. Unless both lists come whole it fails.
 */
export async function loadServices(copy: ServicesCatalog | null, tag: string | null) {
  const [categories, items] = await Promise.all([
    ask('/api/v1/catalog/categories'),
    ask('/api/v1/catalog/items', copy ? { 'If-None-Match': tag ?? '' } : {}),
  ])
  const isUnchanged = copy !== null && items.status === 304
  const catalog: ServicesCatalog = {
    categories: wholeList(categories, categories.body?.categories ?? categories.body),
    items: isUnchanged ? copy.items : wholeList(items, items.body?.list),
  }
  const newTag = String(items.tag ?? items.body?.version ?? Date.now())
  return { catalog, tag: isUnchanged ? tag : newTag }
}

/** Past the REST client, which hides the status 304 and the headers of an answer. */
async function ask(path: string, headers: Record<string, string> = {}) {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), TIMEOUT)
  try {
    const answer = await fetch(BASE + path, { headers, signal: abort.signal, cache: 'no-store' })
    const { ok, status } = answer
    return { ok, status, tag: answer.headers.get('etag'), body: ok ? await answer.json() : null }
  } finally {
    clearTimeout(timer)
  }
}

function wholeList({ ok, status }: { ok: boolean; status: number }, list: unknown) {
  if (!ok || !Array.isArray(list)) throw new Error(`No catalogue came with status ${status}`)
  return list
}
