import { entryIn } from '@/core/format/safe'
import type { Id } from './home-block'

/** Reads a list that comes from outside: anything else counts as an empty one. */
export const listOf = <Entry>(list: readonly Entry[] | null | undefined): NonNullable<Entry>[] =>
  Array.isArray(list) ? list.filter((entry) => entry !== null && entry !== undefined) : []

/** How many entries a block shows: 6 unless it says otherwise. */
export const limitOf = (limit: unknown) => Math.max(1, Number(limit) || 6)

type Picked = { id?: Id; service_id?: Id }

/**
 * Gives the entries that a block names, in its order: as the page has loaded them, else as they
 * were when somebody picked them. What is in neither is gone.
 */
export function pickedEntries<Entry extends { id: Id }>(
  named: Id[] | undefined,
  picked: Picked[] | undefined,
  loaded: Record<string, Entry> = {},
): Entry[] {
  const own = listOf(picked)
  const ids = listOf(named)
  return (ids.length > 0 ? ids : listOf(own.map(({ id }) => id))).flatMap((id) => {
    const isIt = (other?: Id) => String(other) === String(id)
    const fresh = entryIn(loaded, String(id))
    if (fresh) return fresh
    const entry = own.find((each) => isIt(each.id) || isIt(each.service_id))
    return entry ? ({ id, ...entry } as Picked as Entry) : []
  })
}
