import { queryOptions } from '@tanstack/react-query'
import { path, read, readListed, write } from '@/core/api/request'
import { queryClient } from '@/core/query/query-client'

const ARTICLES = '/api/v1/articles'

export interface ArticleListItem {
  id: number
  title: string
  summary?: string
  cover_url?: string
  category?: string
  read_count?: number
  created_at?: string
}

export interface ArticleView extends ArticleListItem {
  subtitle?: string
  author?: string
  is_original?: boolean
  body?: string
  is_liked?: boolean
  like_count?: number
  is_favorited?: boolean
  favorite_count?: number
  share_count?: number
  comment_count?: number
}

export type ShareChannel = 'wechat' | 'moments' | 'copy_link' | 'poster'

export const articleList = (cityId: number | null) =>
  queryOptions({
    queryKey: ['articles', cityId],
    queryFn: () =>
      readListed<{ list?: ArticleListItem[]; cityStatus?: string }>('/api/v1/catalog/articles', {
        query: { cityId },
      }),
  })

export const articleView = (id: number) =>
  queryOptions({
    queryKey: ['article', id],
    queryFn: async () =>
      (await read<{ data: ArticleView }>(path`${ARTICLES}/${id}`, { needs: 'data' })).data,
  })

/**
 * Writes a mark. The answer's flag and count go into the page; a read from before it must not undo
 * them.
 */
async function change(id: number, action: string, options: Parameters<typeof write>[1]) {
  const { data } = await write<{ data: Partial<ArticleView> }>(path`${ARTICLES}/${id}/${action}`, {
    ...options,
    needs: 'data',
  })
  const { queryKey } = articleView(id)
  if (queryClient.getQueryData(queryKey)) await queryClient.cancelQueries({ queryKey })
  queryClient.setQueryData(queryKey, (article) => article && { ...article, ...data })
  return data
}

export const markArticle = (id: number, mark: 'like' | 'favorite', isOn: boolean) =>
  change(id, mark, { method: isOn ? 'POST' : 'DELETE' })

export const reportShare = (id: number, channel: ShareChannel) =>
  change(id, 'share', { body: { channel } })

/** Reports how long and how far was read. Nobody waits for it, and nobody hears of its failure. */
export function reportRead(
  id: number,
  body: { duration: number; scroll_percent: number; source: string },
) {
  write(path`${ARTICLES}/${id}/read`, { body }).catch(() => {})
}
