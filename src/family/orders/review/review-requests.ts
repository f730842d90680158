import { queryOptions } from '@tanstack/react-query'
import { api } from '@/core/api/api'
import { createFormDataFile } from '@/device/upload/form-data-file'
import type { OrderReview, ReviewBody } from '@/domain/orders/order-review'
import type { PickedPhoto } from './pick-photos'
import type { ReviewType } from './review-rules'

/** The family's own review of an order; null while there is none. */
export const reviewOfOrder = (type: ReviewType, orderId: number) =>
  queryOptions({
    queryKey: ['order-review', type, orderId],
    queryFn: async () => {
      const path = `/api/v1/reviews/order?type=${type}&orderId=${orderId}`
      return (await api<{ review?: OrderReview | null } | null>(path))?.review ?? null
    },
  })

export const sendReview = (body: ReviewBody) => api('/api/v1/reviews', { method: 'POST', body })

/** The address of the stored photo. */
export async function uploadPhoto({ uri, mimeType }: PickedPhoto): Promise<string | undefined> {
  const random = Math.random().toString(36).slice(2, 6).padEnd(4, '0')
  const name = `review-${Date.now()}-${random}.${endingOf(uri)}`
  const formData = new FormData()
  formData.append('file', await createFormDataFile(uri, name, mimeType || 'image/jpeg'))
  const answer = await api<{ url?: string } | null>('/api/v1/upload', { method: 'POST', formData })
  return answer?.url
}

/** What follows the last dot may be half a path: a browser's own addresses have no ending. */
function endingOf(uri: string): string {
  const ending = uri.split('.').at(-1)?.toLowerCase() ?? ''
  return /^[a-z0-9]{1,5}$/.test(ending) ? ending : 'jpg'
}
