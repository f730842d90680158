import { entryIn } from '@/core/format/safe'
import type { HomeBlock, Id } from './home-block'
import type { HomeBlockData } from './home-block-data'

/** Reads a list that comes from outside: anything else counts as an empty one. */
export const listOf = <Entry>(list: readonly Entry[] | null | undefined): NonNullable<Entry>[] =>
  Array.isArray(list) ? list.filter((entry) => entry !== null && entry !== undefined) : []

/** How many entries a block shows: 6 unless it says otherwise. */
export const limitOf = (limit: unknown) => Math.max(1, Number(limit) || 6)

type Picked = { id?: Id; service_id?: Id }

/**
 * Gives the entries that a block names, in its order, as the page has loaded them. What is not among
 * those is no longer to be had. A page that has loaded none shows them as they were picked.
 */
export function pickedEntries<Entry extends { id: Id }>(
  named: Id[] | undefined,
  picked: Picked[] | undefined,
  loaded: Record<string, Entry> | undefined,
): Entry[] {
  const own = listOf(picked)
  const ids = listOf(named)
  return (ids.length > 0 ? ids : listOf(own.map(({ id }) => id))).flatMap((id) => {
    const isIt = (other?: Id) => String(other) === String(id)
    if (loaded) return entryIn(loaded, String(id)) ?? []
    const entry = own.find((each) => isIt(each.id) || isIt(each.service_id))
    return entry ? ({ id, ...entry } as Picked as Entry) : []
  })
}

/** Whether a block names goods, and none of them is to be had: then it has nothing to show. */
export function isSoldOut(block: HomeBlock, data: HomeBlockData) {
  const { productIds, products } = block as HomeBlock<'productList'>
  const { packageIds, packages } = block as HomeBlock<'comboBanner'>
  const isOut = (ids: Id[] | undefined, picked: Picked[] | undefined, loaded?: Loaded) =>
    listOf(ids).length + listOf(picked).length > 0 &&
    pickedEntries(ids, picked, loaded).length === 0
  if (block.type === 'productList') return isOut(productIds, products, data.products)
  return block.type === 'comboBanner' && isOut(packageIds, packages, data.packages)
}

type Loaded = Record<string, { id: Id }>
