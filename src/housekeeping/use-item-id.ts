import { asId } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'

const PARAMS = { itemId: asId, id: asId }

/** Gives the item of a screen, under either of the names that links give it. */
export function useItemId() {
  const { itemId, id } = useSafeSearchParams(PARAMS)
  return itemId ?? id
}
