import { useEffect, useRef } from 'react'

/**
 * Lets a later choice win over a late answer. Both functions give a test that turns false as soon
 * as the next turn begins or the component is gone.
 */
export function useTurns() {
  const turn = useRef(0)
  useEffect(
    () => () => {
      turn.current++
    },
    [],
  )
  const watch = () => {
    const mine = turn.current
    return () => mine === turn.current
  }
  const begin = () => {
    turn.current++
    return watch()
  }
  return { begin, watch }
}
