import { CancelledError } from '@tanstack/react-query'
import { useState } from 'react'
import { apiErrorText } from '@/core/api/api'
import { safeToast } from '@/core/toast/toast'

type Reloadable = { refetch: (options: { throwOnError: true }) => Promise<unknown> }

/**
 * The properties of a `RefreshControl` that reads the given queries again. Who pulls waits for
 * something new: here a failed reload says so.
 */
export function usePull(...queries: Reloadable[]) {
  const [refreshing, setRefreshing] = useState(false)
  const onRefresh = () => {
    setRefreshing(true)
    Promise.all(queries.map((query) => query.refetch({ throwOnError: true })))
      .catch((error) => {
        if (!(error instanceof CancelledError)) safeToast('error', apiErrorText(error))
      })
      .finally(() => setRefreshing(false))
  }
  return { refreshing, onRefresh }
}
