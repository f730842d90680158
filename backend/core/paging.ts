/** Without a page the list is answered whole. */
export function pageOf<Item>(list: Item[], query: URLSearchParams): Item[] {
  const page = Number(query.get('page'))
  if (!(page >= 1)) return list
  const size = Math.min(100, Math.max(1, Number(query.get('pageSize') ?? query.get('size')) || 20))
  return list.slice((page - 1) * size, page * size)
}
