import { useEffect } from 'react'
import { queryClient } from './query-client'

let owner: string | undefined

/**
 * Nobody sees what another login has read. For the root layout, above every screen; the key is any
 * text that names the login, "" for a guest and nothing until the saved login has been restored.
 */
export function useCachePerLogin(login: string | undefined) {
  // While rendering, not after it: the screens below must not meet the old answers even once.
  handOver(login)
  useEffect(() => {
    if (login === undefined) return
    // Screens that stayed open across the change have just lost their data.
    const emptied = { type: 'active', predicate: isEmpty } as const
    void queryClient.refetchQueries(emptied, { cancelRefetch: false })
  }, [login])
}

function handOver(login: string | undefined) {
  if (login === undefined || login === owner) return
  const isFirst = owner === undefined
  owner = login
  if (isFirst) return
  const cache = queryClient.getQueryCache()
  for (const query of cache.getAll()) {
    if (query.getObserversCount() > 0) query.reset()
    else cache.remove(query)
  }
}

const isEmpty = (query: { state: { data: unknown } }) => query.state.data === undefined
