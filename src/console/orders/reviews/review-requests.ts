import { queryOptions } from '@tanstack/react-query'
import { path, read, readListed, write } from '@/core/api/request'
import type { ModeratedReview, ReviewKind, ReviewMove } from './review-types'

const REVIEWS = '/api/v1/admin/reviews'

export type ReviewFilters = {
  type: ReviewKind
  level: string
  status: string
  keyword: string
  /** The one review that a link names. */
  review: string
}

const reviewPath = (id: number) => path`${REVIEWS}/${id}`

/** All reviews that fit: the backend does not page them. */
export const reviewList = ({ type, level, status, keyword, review }: ReviewFilters) =>
  queryOptions({
    queryKey: ['console', 'reviews', { type, level, status, keyword, review }],
    queryFn: () =>
      readListed<{ list?: ModeratedReview[] }>(REVIEWS, {
        query: { type, level, status, keyword, id: review },
      }),
  })

export const reviewDetail = (id: number) =>
  queryOptions({
    queryKey: ['console', 'review', id],
    async queryFn() {
      const answer = await read<ModeratedReview & { review?: ModeratedReview }>(reviewPath(id))
      return answer.review ?? answer
    },
    // The list's actions change it while it is closed.
    gcTime: 0,
  })

export const moveReview = ({ id, move }: { id: number; move: ReviewMove }) =>
  write(`${reviewPath(id)}/${move}`, { body: {} })

export const replyToReview = ({ id, content }: { id: number; content: string }) =>
  write(`${reviewPath(id)}/reply`, { body: { content } })

export const deleteReview = (id: number) => write(`${reviewPath(id)}/delete`, { body: {} })

export const moveReviews = (body: { action: 'top' | 'hide' | 'approve'; ids: number[] }) =>
  write<{ changed?: number }>(`${REVIEWS}/batch`, { body })
