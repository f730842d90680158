import { useState } from 'react'
import { useTicker } from './use-ticker'

/** Counts whole seconds down to 0, from `start` on, or else `atOnce`. */
export function useCountdown(initial = 60, { atOnce = false } = {}) {
  const [seconds, setSeconds] = useState(atOnce ? initial : 0)
  const counting = seconds > 0
  useTicker(counting && 1000, () => setSeconds((left) => Math.max(0, left - 1)))
  return { seconds, counting, start: (from = initial) => setSeconds(Math.max(1, from)) }
}
