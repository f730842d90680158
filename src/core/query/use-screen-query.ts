import {
  type QueryKey,
  type UseQueryOptions,
  type UseQueryResult,
  useQuery,
} from '@tanstack/react-query'
import { useIsFocused } from 'expo-router'

/**
 * What a screen shows from the backend. It is read when the screen opens, each time it comes back
 * into focus, and when the app returns to the foreground with the screen in front. Screens that lie
 * under others ask for nothing.
 */
export function useScreenQuery<Answer, Data = Answer, Key extends QueryKey = QueryKey>({
  enabled = true,
  ...options
}: UseQueryOptions<Answer, Error, Data, Key>): UseQueryResult<Data> {
  const inFocus = useIsFocused()
  return useQuery({ ...options, enabled: inFocus && enabled })
}
