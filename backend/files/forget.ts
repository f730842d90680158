import type { Db } from '../core/store'
import { orderComplaints } from '../orders/complaints'
import { orderReviews } from '../orders/review-record'
import { storedFiles } from './stored-files'

/**
 * Removes the files of a deleted account: ID cards, certificates, faces. What tells about an order
 * stays with it, and so does a signature.
 */
export function forgetFilesOf(db: Db, accountId: number) {
  const reviews = db(orderReviews).list({ accountId })
  const said = [
    ...db(orderComplaints)
      .list({ accountId })
      .map(({ images }) => images),
    ...reviews.map(({ images, append_images = [] }) => [...images, ...append_images]),
  ].flat()
  const isKept = (key: string) => key.startsWith('signature/') || said.includes(key)
  for (const { id, key, order_id, isEvidence } of db(storedFiles).list({ ownerId: accountId })) {
    if (order_id === undefined && !isEvidence && !isKept(key)) db(storedFiles).remove(id)
  }
}
