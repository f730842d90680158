import { useEffect, useState } from 'react'

/** Counts whole seconds down to 0, from `start` on. */
export function useCountdown(initial = 60) {
  const [seconds, setSeconds] = useState(0)
  /** Rises with each start, so that a new count begins with a whole second. */
  const [run, setRun] = useState(0)
  const counting = seconds > 0

  useEffect(() => {
    if (!counting || run === 0) return
    const timer = setInterval(() => setSeconds((left) => Math.max(0, left - 1)), 1000)
    return () => clearInterval(timer)
  }, [counting, run])

  const start = (from = initial) => {
    setSeconds(Math.max(1, from))
    setRun((before) => before + 1)
  }
  return { seconds, counting, start }
}
