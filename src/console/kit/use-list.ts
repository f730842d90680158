import type { QueryKey, UseQueryOptions } from '@tanstack/react-query'
import { useState } from 'react'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useLast } from '@/core/use-last'

/** One page of a list. Without `total` it is all of it. */
export type Listed<Row> = { list?: Row[]; total?: number }

/** Counted from 1: the request of a backend that counts from 0 takes one off. */
export type Paging = { page: number; pageSize: number }

export type List<Row> = Omit<ReturnType<typeof useList<Row, object, QueryKey>>, 'filter'>

const PAGE_SIZE = 20

/**
 * A list's filters and page, and the answer to them. The old rows stay until the new ones are
 * there; a changed filter leads to the first page, and an emptied last page to the one before.
 */
export function useList<Row, Filters extends object, Key extends QueryKey>(
  request: (asked: Filters & Paging) => UseQueryOptions<Listed<Row>, Error, Listed<Row>, Key>,
  start: Filters,
) {
  const [asked, setAsked] = useState({ ...start, page: 1 })
  // Nothing is kept of other pages: a clerk would act on their old rows while the new ones load.
  const query = useScreenQuery({ ...request({ ...asked, pageSize: PAGE_SIZE }), gcTime: 0 })
  const shown = useLast(query.data)
  const page = useLast(query.data && asked.page) ?? 1
  const total = shown?.total ?? shown?.list?.length ?? 0
  const pages = Math.max(1, Math.ceil(total / PAGE_SIZE))
  if (query.data && asked.page > pages) setAsked({ ...asked, page: pages })

  /** Asking for the same once more reads it again. */
  function ask(changes: object) {
    const isSame = Object.entries(changes).every(([name, to]) => asked[name as 'page'] === to)
    if (isSame) void query.refetch()
    else setAsked((old) => ({ ...old, ...changes }))
  }

  return {
    query,
    /** Nothing until the first answer. */
    rows: shown && (shown.list ?? []),
    /** The rows are still those of another filter or page. */
    isOutdated: query.data === undefined,
    total,
    /** The one that is shown. */
    page,
    pages,
    turnTo: (to: number) => ask({ page: to }),
    /** The properties of `Chips` and `SearchField`. */
    filter: <Name extends keyof Filters>(name: Name) => ({
      value: (asked as Filters)[name],
      onChange: (value: Filters[Name]) => ask({ [name]: value, page: 1 }),
    }),
  }
}
