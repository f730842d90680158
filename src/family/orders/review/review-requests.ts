import { queryOptions } from '@tanstack/react-query'
import { create, read, readList, write } from '@/core/api/request'
import { createFormDataFile } from '@/device/upload/form-data-file'
import type { OrderReview, ReviewBody, ReviewedGoods } from '@/domain/orders/order-review'
import type { PickedPhoto } from './pick-photos'
import type { ReviewType } from './review-rules'

/** The family's own review of an order; null while there is none. */
export const reviewOfOrder = (type: ReviewType, orderId: number) =>
  queryOptions({
    queryKey: ['order-review', type, orderId],
    queryFn: async () => {
      type Answer = { review?: OrderReview | null; goods?: ReviewedGoods[] }
      const { review, goods } = await read<Answer>('/api/v1/reviews/order', {
        query: { type, orderId },
      })
      return review ? { ...review, goods } : null
    },
  })

/** The goods of an order that can be reviewed; once that is done, those that the review is about. */
export const reviewedGoods = (orderId: number) =>
  queryOptions({
    queryKey: ['order-review', 'goods', orderId],
    queryFn: () =>
      readList<ReviewedGoods>('/api/v1/reviews/order', {
        at: 'goods',
        query: { type: 'mall', orderId },
      }),
  })

export const sendReview = (body: ReviewBody) => create('/api/v1/reviews', { body })

/** Uploads photos, and gives their addresses: of all of them or of none. */
export async function uploadPhotos(photos: PickedPhoto[]) {
  const urls: string[] = []
  for (const photo of photos) urls.push(await uploadPhoto(photo))
  return urls
}

async function uploadPhoto({ uri, mimeType }: PickedPhoto): Promise<string> {
  const random = Math.random().toString(36).slice(2, 6).padEnd(4, '0')
  const name = `review-${Date.now()}-${random}.${endingOf(uri)}`
  const formData = new FormData()
  formData.append('file', await createFormDataFile(uri, name, mimeType || 'image/jpeg'))
  return (await write<{ url: string }>('/api/v1/upload', { formData, needs: 'url' })).url
}

/**
 * The ending of a file's address. What follows the last dot may be half a path: a browser's own
 * addresses have no ending.
 */
function endingOf(uri: string): string {
  const ending = uri.split('.').at(-1)?.toLowerCase() ?? ''
  return /^[a-z0-9]{1,5}$/.test(ending) ? ending : 'jpg'
}
