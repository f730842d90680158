import { asText } from '@/core/router/params'

// The choice for "not filtered", which is "" in every list. The `query` of a request leaves it out.

/** The choice that lifts a filter: `[ALL, ...choices]`, or `{ ...ALL, label: '全部城市' }`. */
export const ALL = { key: '', label: '全部' } as const

/** Whether a row's value passes a filter, in a list that is filtered on the screen. */
export const fits = <Value>(filter: Value | '', value: Value | null | undefined) =>
  filter === '' || filter === value

/** A filter for a request that names it in any case: "all" while it is not set. */
export const orAll = (filter: string) => filter || 'all'

/** The filter that a link brings, for `useSafeSearchParams`. */
export const asFilter = (value: unknown) => (value === 'all' ? '' : (asText(value) ?? ''))
