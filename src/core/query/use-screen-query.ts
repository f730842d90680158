import {
  type QueryKey,
  type UseQueryOptions,
  type UseQueryResult,
  useQuery,
} from '@tanstack/react-query'
import { useIsFocused } from 'expo-router'
import { useLast } from '../use-last'

/**
 * What a screen shows from the backend. It is read when the screen opens, each time it comes back
 * into focus, and when the app returns to the foreground with the screen in front. Screens that lie
 * under others ask for nothing. A poll is its `refetchInterval`.
 */
export function useScreenQuery<Answer, Data = Answer, Key extends QueryKey = QueryKey>({
  enabled = true,
  ...options
}: UseQueryOptions<Answer, Error, Data, Key>): UseQueryResult<Data> {
  const inFocus = useIsFocused()
  const query = useQuery({ ...options, enabled: inFocus && enabled })

  // Each new attempt takes the failure of a first read away: under a poll it would flicker.
  const hasFailed =
    !!options.refetchInterval && query.data === undefined && query.errorUpdateCount > 0
  const error = useLast((hasFailed && query.error) || undefined)
  return hasFailed && error ? ({ ...query, error } as UseQueryResult<Data>) : query
}
