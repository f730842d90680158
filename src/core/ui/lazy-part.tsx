import { type ComponentType, lazy, type ReactNode, Suspense } from 'react'

/**
 * The screens of an area that loads as one script, by their names: a route file is
 * `export default caregiverScreen('CgHallScreen')`. As the routes' own content, all that the
 * screens share would be part of the script that every family loads on its first visit.
 */
export function lazyScreens<Name extends string>(load: () => Promise<Record<Name, ComponentType>>) {
  let loaded: Record<Name, ComponentType> | undefined
  // Once the script is there no screen waits: React holds back what has waited for up to 300 ms.
  return (name: Name): ComponentType =>
    loaded?.[name] ??
    lazyPart(async (): Promise<ComponentType> => {
      loaded = await load()
      return loaded[name]
    })
}

/**
 * A part of the app with a script of its own, which loads when it is first shown. If that fails,
 * the nearest error view takes its place, whose retry loads again: React's `lazy` alone would only
 * repeat the failure.
 */
export function lazyPart<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  waiting?: ReactNode,
): ComponentType<Props> {
  let Part = attempt()

  function attempt(): ComponentType<Props> {
    return lazy(async () => {
      try {
        return { default: await load() }
      } catch (error) {
        Part = attempt()
        throw error
      }
    })
  }

  return (props) => (
    <Suspense fallback={waiting}>
      <Part {...props} />
    </Suspense>
  )
}
