import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { queryClient } from '@/core/query/query-client'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { allServices, saveCopy, savedServices } from './services-catalog'

const PERIOD = 3000

/**
 * Gives the catalogue as it is on sale now: first what the device remembers of it, then what the
 * backend says, again and again while the screen is in focus. A failure leaves what is shown.
 */
export function useServicesCatalog() {
  const copy = useQuery(savedServices)
  const { data, error, refetch } = useScreenQuery({ ...allServices, refetchInterval: PERIOD })
  useEffect(() => {
    if (data) saveCopy(data)
  }, [data])

  const pull = usePull({
    refetch(options) {
      // Who pulls gets the whole list anew.
      queryClient.setQueryData(allServices.queryKey, (old) => old && { ...old, version: undefined })
      return refetch(options)
    },
  })
  return { query: { data: data ?? copy.data ?? undefined, error, refetch }, pull }
}
