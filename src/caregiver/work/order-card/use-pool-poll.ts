import { type QueryKey, type UseQueryOptions, useQuery } from '@tanstack/react-query'

const PERIOD = 8000

/** Polls a pool beside the screen's own query, also under other screens and in the background. */
export function usePoolPoll<Pool, Key extends QueryKey>(
  pool: UseQueryOptions<Pool, Error, Pool, Key>,
  isOn: boolean,
) {
  useQuery({
    ...pool,
    enabled: isOn,
    refetchInterval: PERIOD,
    refetchIntervalInBackground: true,
    // Switching the poll on is no reason to read at once.
    staleTime: PERIOD,
  })
}
