import { useIsFetching } from '@tanstack/react-query'
import { useRouteNode } from 'expo-router/build/Route'
import { useEffect } from 'react'
import { Platform } from 'react-native'

/** How long the console has asked for nothing when the line counts as free, in ms. */
const REST = 200

/**
 * Fetches the route files of these paths while the line is free. Each is a script of one line, but
 * React shows a page that has had to wait for one up to 300 ms late. `atOnce` is for the page that
 * is about to open, while the rights to it are still being read.
 */
export function ScriptsAhead({ paths, atOnce = false }: { paths: string[]; atOnce?: boolean }) {
  const routes = useRouteNode()?.children
  const isDue = useIsFetching() === 0 || atOnce
  const wanted = paths.map((path) => path.replace(/^\/\w+\//, '')).join()

  useEffect(() => {
    if (Platform.OS !== 'web' || !isDue) return
    const load = () => {
      for (const name of wanted.split(',')) {
        // What fails here is asked for again when its page opens.
        Promise.resolve(routes?.find(({ route }) => route === name)?.loadRoute()).catch(() => {})
      }
    }
    if (atOnce) return load()
    const timer = setTimeout(load, REST)
    return () => clearTimeout(timer)
  }, [routes, wanted, isDue, atOnce])

  return null
}
