import type { InfiniteData } from '@tanstack/react-query'
import { path, read, write } from '@/core/api/request'
import { queryClient } from '@/core/query/query-client'
import type { Page, PagedSource } from '@/core/query/use-paged-query'

const ARTICLES = '/api/v1/articles'

export interface ArticleComment {
  id: number
  user_nick: string
  content: string
  /** "published", "pending" or "rejected". */
  status: string
  reject_reason?: string
  is_mine?: boolean
  is_liked?: boolean
  like_count?: number
  is_deleted?: boolean
  created_at?: string
  /** The replies, which only a top-level comment has. */
  replies?: ArticleComment[]
  /** The author whom a reply answers; top-level comments answer nobody. */
  reply_to_nick?: string
}

export type CommentSort = 'time' | 'hot'

const KEY = 'article-comments'

export const articleComments = (id: number, sort: CommentSort): PagedSource<ArticleComment> => ({
  queryKey: [KEY, id, sort],
  async load(paging) {
    const { data } = await read<{ data: Page<ArticleComment> }>(path`${ARTICLES}/${id}/comments`, {
      query: { ...paging, sort },
      needs: 'data',
    })
    return data
  },
  idOf: (comment) => comment.id,
})

export type NewComment = { content: string; parent_id: number | null }

export const postComment = (id: number, body: NewComment) =>
  write<{ data: { status: string } }>(path`${ARTICLES}/${id}/comments`, {
    body,
    needs: 'data',
  })

export const deleteComment = (commentId: number) =>
  write(path`${ARTICLES}/comments/${commentId}`, { method: 'DELETE' })

/** Likes a comment. The list is not read again: under "最热" it would move away under the finger. */
export async function likeComment(commentId: number, isOn: boolean) {
  const { data } = await write<{ data: Pick<ArticleComment, 'is_liked' | 'like_count'> }>(
    path`${ARTICLES}/comments/${commentId}/like`,
    { method: isOn ? 'POST' : 'DELETE', needs: 'data' },
  )
  const follow = (comment: ArticleComment): ArticleComment =>
    comment.id === commentId
      ? { ...comment, ...data }
      : { ...comment, replies: comment.replies?.map(follow) }
  queryClient.setQueriesData<InfiniteData<Page<ArticleComment>>>(
    { queryKey: [KEY] },
    (read) =>
      read && { ...read, pages: read.pages.map((one) => ({ ...one, list: one.list.map(follow) })) },
  )
}
