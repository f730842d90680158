import { Refusal } from '../../core/answer'

/** Works on each item. One that is refused, before it has changed anything, fails alone. */
export function eachAlone<Item>(items: Item[], work: (item: Item) => unknown) {
  const failed = items.flatMap((item) => {
    try {
      work(item)
      return []
    } catch (error) {
      if (error instanceof Refusal) return { item, reason: error.message }
      throw error
    }
  })
  return { successCount: items.length - failed.length, totalCount: items.length, failed }
}
