import type { QueryKey, UseQueryOptions } from '@tanstack/react-query'
import { ApiError } from '@/core/api/api'
import type { Loadable } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import type { Listed } from './use-list'

/**
 * The record that a form edits, read anew for it: what its page or list shows may be an hour old. A new
 * record, whose query is not `enabled`, is null.
 */
export function useEdited<Answer, Data = Answer, Key extends QueryKey = QueryKey>(
  options: UseQueryOptions<Answer, Error, Data, Key> & { enabled: boolean },
): Loadable<Data | null> {
  const queryKey = [...options.queryKey, 'edited'] as QueryKey as Key
  const query = useScreenQuery({ ...options, queryKey, gcTime: 0 })
  return options.enabled ? query : { ...query, data: null }
}

type Rows<Row> = Row[] | Listed<Row>

/** The `queryOptions` of a list that comes whole. */
type WholeList<Row> = {
  queryKey: QueryKey
  queryFn?: symbol | ((context: never) => Rows<Row> | Promise<Rows<Row>>)
}

/** `useEdited` for a record that can only be read with its list. */
export const useEditedRow = <Row extends { id: number }>(
  { queryKey, queryFn }: WholeList<Row>,
  id: number | undefined,
) =>
  useEdited({
    queryKey: [...queryKey, id],
    queryFn: queryFn as () => Rows<Row>,
    enabled: id !== undefined,
    select(answer) {
      const rows = Array.isArray(answer) ? answer : (answer.list ?? [])
      const row = rows.find((one) => one.id === id)
      if (!row) throw new ApiError(404, { error: '内容已被删除' })
      return row
    },
  })
