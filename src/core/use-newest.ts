import { useEffect, useRef } from 'react'

/**
 * Lets a later choice win over a late answer, where the answer is no query's. Both functions give
 * a test, "is this still the newest?", that turns false as soon as the next request begins or the
 * component is gone: `begin` for a new request, `watch` for work that belongs to the current one.
 */
export function useNewest() {
  const count = useRef(0)
  useEffect(
    () => () => {
      count.current++
    },
    [],
  )
  const watch = () => {
    const mine = count.current
    return () => mine === count.current
  }
  const begin = () => {
    count.current++
    return watch()
  }
  return { begin, watch }
}
