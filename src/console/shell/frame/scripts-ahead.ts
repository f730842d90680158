import { useIsFetching } from '@tanstack/react-query'
import { useRouteNode } from 'expo-router/build/Route'
import { useEffect } from 'react'
import { Platform } from 'react-native'
import type { LazyPart } from '@/core/ui/lazy-part'

/** How long the console has asked for nothing when the line counts as free, in ms. */
const REST = 200

/** Fetches the scripts of these paths one by one, while the line is free. */
export function ScriptsAhead({ paths }: { paths: string[] }) {
  const routes = useRouteNode()?.children
  const isDue = useIsFetching() === 0
  const wanted = paths.map((path) => path.replace(/^\/\w+\//, '')).join()

  useEffect(() => {
    if (Platform.OS !== 'web' || !isDue) return
    let isFree = true
    const load = async () => {
      for (const name of wanted.split(',')) {
        if (!isFree) return
        const route: { default?: LazyPart<object> } | undefined = await routes
          ?.find(({ route }) => route === name)
          ?.loadRoute()
        await route?.default?.load?.()
      }
    }
    // What fails here is asked for again when its page opens.
    const timer = setTimeout(() => load().catch(() => {}), REST)
    return () => {
      isFree = false
      clearTimeout(timer)
    }
  }, [routes, wanted, isDue])

  return null
}
