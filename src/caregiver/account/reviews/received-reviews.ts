import { queryOptions } from '@tanstack/react-query'
import { read } from '@/core/api/request'
import { safeArray, safeNumber } from '@/core/format/safe'

export interface ReceivedReview {
  id: number
  /** Empty for a family that wants to stay unnamed. */
  user_name?: string
  /** Holds over `star`, as `caregiver_content` does over `content`. */
  caregiver_star?: number | null
  caregiver_content?: string
  star?: number
  content?: string
  items_snapshot?: { name?: string; service_name?: string; title?: string }[]
  service_name?: string
  service_count?: number
  order_no?: string
  created_at?: string
}

export interface ReceivedReviews {
  rating?: number | string
  count?: number
  reviews?: ReceivedReview[]
}

export const receivedReviews = queryOptions({
  queryKey: ['caregiver-reviews'],
  queryFn: () => read<ReceivedReviews>('/api/v1/caregiver/reviews'),
})

export const starCount = (value: unknown) => Math.min(5, Math.max(0, Math.round(safeNumber(value))))

export function serviceLine({ items_snapshot, service_name, service_count = 0 }: ReceivedReview) {
  const names = safeArray(items_snapshot).flatMap(
    (item) => item.name || item.service_name || item.title || [],
  )
  if (names.length === 0) return service_name || '上门服务'
  return service_count > 1 ? `含 ${service_count} 项服务：${names.join(' + ')}` : names[0]
}
