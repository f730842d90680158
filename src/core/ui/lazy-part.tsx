import { type ComponentType, type ReactNode, useLayoutEffect, useReducer, useState } from 'react'

/**
 * The screens of an area that loads as one script, by their names: a route file is
 * `export default caregiverScreen('CgHallScreen')`. As the routes' own content, all that the
 * screens share would be part of the script that every family loads on its first visit.
 */
export function lazyScreens<Name extends string>(load: () => Promise<Record<Name, ComponentType>>) {
  let loaded: Record<Name, ComponentType> | undefined
  return (name: Name): ComponentType =>
    loaded?.[name] ??
    lazyPart(async (): Promise<ComponentType> => {
      loaded = await load()
      return loaded[name]
    })
}

interface Attempt<Props> {
  Part?: ComponentType<Props>
  failure?: { error: unknown }
  settled: Promise<void>
}

/**
 * A part of the app with a script of its own, which loads when it is first shown. If that fails,
 * the nearest error view takes its place, whose retry loads again.
 *
 * It is not React's `lazy`: `Suspense` holds back what was loaded until its placeholder has stood
 * for 300 ms, and `lazy` would repeat a failure for ever.
 */
export function lazyPart<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  waiting?: ReactNode,
): ComponentType<Props> {
  let latest: Attempt<Props> | undefined

  function attempt() {
    if (latest && !latest.failure) return latest
    const started: Attempt<Props> = {
      settled: load().then(
        (Part) => {
          started.Part = Part
        },
        (error) => {
          started.failure = { error }
        },
      ),
    }
    latest = started
    return started
  }

  return (props) => {
    const [{ Part, failure, settled }] = useState(attempt)
    const [, redraw] = useReducer((count: number) => count + 1, 0)
    const isWaiting = !Part && !failure
    useLayoutEffect(() => {
      if (isWaiting) void settled.then(redraw)
    }, [isWaiting, settled])

    if (failure) throw failure.error
    return Part ? <Part {...props} /> : waiting
  }
}
