import type { QueryKey, UseQueryOptions } from '@tanstack/react-query'
import { useWholeList } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'

export const UNPAGED = { pageSize: Number.POSITIVE_INFINITY }

/** A list for a `Table`. Those of this console ask once, for a limited number, and have no pager. */
export const useRows = <Row, Key extends QueryKey>(
  request: UseQueryOptions<Row[], Error, Row[], Key>,
) => useWholeList(useScreenQuery(request), (rows) => rows, {}, UNPAGED)
