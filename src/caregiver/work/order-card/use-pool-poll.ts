import { type QueryKey, type UseQueryOptions, useQuery } from '@tanstack/react-query'

const PERIOD = 8000

/** Beside the screen's own query of the pool: this goes on under other screens and in the background. */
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
