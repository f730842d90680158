import { allOf, type Loadable } from '@/core/query/query-view'

/** `allOf` that also tells of a failed reload: what is edited here must not be old unnoticed. */
export function allOfOrFailure<Queries extends Record<string, Loadable<unknown>>>(
  queries: Queries,
) {
  const failed = Object.values(queries).filter(({ error }) => error)
  return {
    data: allOf(queries).data,
    error: failed[0]?.error ?? null,
    refetch: () => Promise.all(failed.map((query) => query.refetch())),
  }
}
