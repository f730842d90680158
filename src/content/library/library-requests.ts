import type { InfiniteData } from '@tanstack/react-query'
import { path, read, write } from '@/core/api/request'
import { queryClient } from '@/core/query/query-client'
import type { Page, PagedSource } from '@/core/query/use-paged-query'

const ARTICLES = '/api/v1/articles'
const HISTORY = '/api/v1/family/history'

export interface FavoriteArticle {
  favorite_id: number
  /** The id of the article. */
  id: number
  title: string
  summary?: string
  cover_url?: string
  category?: string
  read_count?: number
  like_count?: number
  favorited_at?: string
  is_offline?: boolean
}

export interface BrowseHistoryItem {
  history_id: number
  /** "video" or "article". */
  content_type: string
  content_id: number
  title: string
  subtitle?: string
  cover_url?: string
  price_mode?: string
  /** In yuan. */
  price?: number | string | null
  viewed_at?: string
  is_offline?: boolean
}

const pagesAt = <Row>(address: string, idOf: (row: Row) => number): PagedSource<Row> => ({
  queryKey: ['library', address],
  load: async (query) => (await read<{ data: Page<Row> }>(address, { query, needs: 'data' })).data,
  idOf,
})

export const favorites = pagesAt<FavoriteArticle>(`${ARTICLES}/favorites`, (row) => row.favorite_id)

export const browseHistory = pagesAt<BrowseHistoryItem>(HISTORY, (row) => row.history_id)

/**
 * Takes a removed entry off the list at once. The reload that follows puts the shifted pages right.
 */
function drop<Row>({ queryKey, idOf }: PagedSource<Row>, row?: Row) {
  const without = ({ list, total }: Page<Row>) =>
    row
      ? { list: list.filter((one) => idOf(one) !== idOf(row)), total: Math.max(0, total - 1) }
      : { list: [], total: 0 }
  queryClient.setQueryData<InfiniteData<Page<Row>>>(
    queryKey,
    (read) => read && { ...read, pages: read.pages.map(without) },
  )
}

export async function removeFavorite(row: FavoriteArticle) {
  await write(path`${ARTICLES}/${row.id}/favorite`, { method: 'DELETE' })
  drop(favorites, row)
}

export async function deleteHistoryEntry(row: BrowseHistoryItem) {
  await write(path`${HISTORY}/${row.history_id}`, { method: 'DELETE' })
  drop(browseHistory, row)
}

export async function clearHistory() {
  await write(HISTORY, { method: 'DELETE' })
  drop(browseHistory)
}
