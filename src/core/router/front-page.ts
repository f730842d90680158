import type { useNavigationContainerRef } from 'expo-router'
import type { Path } from './route-table'

type Navigation = ReturnType<typeof useNavigationContainerRef>
type Route = { name: string; params?: object }

/** The address of the page in front with all that it was opened with, for a login to return to. */
export function addressOfFront(navigation: Navigation): Path | undefined {
  const route = navigation.isReady()
    ? (navigation.getCurrentRoute() as unknown as Route | undefined)
    : undefined
  if (!route) return undefined
  const params = Object.entries({ ...route.params }).filter(
    ([, value]) => typeof value === 'string',
  )
  const left = new Map(params as [string, string][])
  const path = route.name
    .split('/')
    .filter((piece) => piece !== 'index' && !piece.startsWith('('))
    .map((piece) => {
      const name = piece.match(/^\[(.+)\]$/)?.[1]
      if (!name) return piece
      const value = left.get(name) ?? ''
      left.delete(name)
      return encodeURIComponent(value)
    })
  const query = [...left].map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  return `/${path.join('/')}${query.length > 0 ? `?${query.join('&')}` : ''}` as Path
}
