import { type QueryKey, type UseQueryOptions, useQuery } from '@tanstack/react-query'
import { useIsFocused } from 'expo-router'
import { useScreenQuery } from '@/core/query/use-screen-query'

const PERIOD = 2800

/** Reads and polls for as long as the screen exists, under other screens too. */
export function useLiveQuery<Answer, Key extends QueryKey>(
  request: UseQueryOptions<Answer, Error, Answer, Key>,
) {
  const isCovered = !useIsFocused()
  const poll = { ...request, refetchInterval: PERIOD }
  // A covered screen is no reason to read at once.
  useQuery({ ...poll, enabled: isCovered, staleTime: PERIOD, notifyOnChangeProps: [] })
  return useScreenQuery(poll)
}
