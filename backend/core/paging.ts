import type { Paging } from './reading'

/** The page that a request asks for, counted from 1. Without one the list is answered whole. */
export function pagingOf(query: URLSearchParams): Paging {
  const page = Math.floor(Number(query.get('page')))
  if (!(page >= 1)) return {}
  const size = Math.floor(Number(query.get('pageSize') ?? query.get('size'))) || 20
  const limit = Math.min(100, Math.max(1, size))
  return { offset: (page - 1) * limit, limit }
}

/** The page that a request asks for, in lists that count from 0 and name their size `limit`. */
export function pagingFromZero(query: URLSearchParams): Paging {
  const page = String(Math.max(0, Number(query.get('page')) || 0) + 1)
  return pagingOf(new URLSearchParams({ page, pageSize: query.get('limit') ?? '' }))
}

/** The page that a request asks for, of rows that are sums or come from several collections. */
export function pageOf<Item>(all: Item[], query: URLSearchParams) {
  const { offset = 0, limit = all.length } = pagingOf(query)
  return { list: all.slice(offset, offset + limit), total: all.length }
}

type Sorted = { id: number; sort: number }

/** The order that editors give by a number; of equals, the older comes first. */
export const bySort = (a: Sorted, b: Sorted) => a.sort - b.sort || a.id - b.id
