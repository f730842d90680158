import type { QueryKey, UseQueryOptions } from '@tanstack/react-query'
import { useScreenQuery } from './use-screen-query'

/**
 * The entry of a list that a form changes, read anew for it: what the list shows may be an hour old.
 * Until that answers, or when it is gone, the entry stays as it was `shown`; a new one has no id.
 */
export function useFreshEntry<
  Entry extends { id: number },
  Key extends QueryKey,
  Shown extends { id?: number } | undefined,
>(list: UseQueryOptions<Entry[], Error, Entry[], Key>, shown: Shown): Entry | Shown {
  const { data } = useScreenQuery({ ...list, enabled: shown?.id !== undefined })
  return data?.find(({ id }) => id === shown?.id) ?? shown
}
