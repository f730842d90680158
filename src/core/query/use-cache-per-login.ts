import type { Query } from '@tanstack/react-query'
import { useEffect, useSyncExternalStore } from 'react'
import { queryClient } from './query-client'

/** The `meta` of a query whose answer is the same in every scope, such as the list of scopes. */
export const IN_EVERY_SCOPE = { inEveryScope: true }

const KEPT = {
  login: () => false,
  scope: (query: Query) => query.meta?.inEveryScope === true,
}
type Kind = keyof typeof KEPT

const owners: Partial<Record<Kind, string>> = {}

/**
 * Empties the cache when the login changes: nobody sees what another one has read. For the root
 * layout, above every screen; the key is any text that names the login, "" for a guest and nothing
 * until the saved login has been restored.
 */
export const useCachePerLogin = (login: string | undefined) => useCacheOwner('login', login)

/**
 * Empties the cache when something changes that the REST client adds to a console's requests, and
 * which no query's key holds: nobody sees one city's answers under the name of another.
 */
export const useCachePerScope = (scope: string | undefined) => useCacheOwner('scope', scope)

const subscribe = () => () => {}

/**
 * Names whose answers a console reads now, for what outlasts the cache. A change empties that, so
 * every screen that reads something is drawn anew.
 */
export const useScopeOfAnswers = () => useSyncExternalStore(subscribe, () => owners.scope)

function useCacheOwner(kind: Kind, owner: string | undefined) {
  // The cache changes hands while rendering, not after it: the screens below must not meet the old
  // answers even once.
  handOver(kind, owner)
  useEffect(() => {
    if (owner === undefined) return
    // Screens that stayed open across the change have just lost their data.
    const predicate = (query: Query) => !KEPT[kind](query) && isOutdated(query)
    void queryClient.refetchQueries({ type: 'active', predicate }, { cancelRefetch: false })
  }, [kind, owner])
}

function handOver(kind: Kind, owner: string | undefined) {
  if (owner === undefined || owner === owners[kind]) return
  const before = owners[kind]
  owners[kind] = owner
  if (before === undefined) return
  const cache = queryClient.getQueryCache()
  for (const query of cache.getAll()) {
    if (KEPT[kind](query)) continue
    if (query.getObserversCount() === 0) cache.remove(query)
    // Everybody may see what a guest saw, and the page that asked for the login keeps its input.
    else if (kind === 'login' && before === '') query.invalidate()
    else query.reset()
  }
}

const isOutdated = ({ state }: Query) => state.data === undefined || state.isInvalidated
