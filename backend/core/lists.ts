export const totalOf = (amounts: readonly number[]) => amounts.reduce((sum, one) => sum + one, 0)

/** The items by their keys, in the order in which the keys first come. */
export function grouped<Item, Key>(items: Item[], keyOf: (item: Item) => Key) {
  const groups = new Map<Key, [Item, ...Item[]]>()
  for (const item of items) {
    const key = keyOf(item)
    const group = groups.get(key)
    if (group) group.push(item)
    else groups.set(key, [item])
  }
  return groups
}
