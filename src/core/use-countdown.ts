import { useState } from 'react'
import { SECONDS_BETWEEN_CODES } from './limits'
import { useTicker } from './use-ticker'

/**
 * Counts whole seconds down to 0, from `start` on, or else `atOnce`. It goes by the clock: a phone
 * runs no timers while another app is looked at.
 */
export function useCountdown(initial = SECONDS_BETWEEN_CODES, { atOnce = false } = {}) {
  const [now, setNow] = useState(Date.now)
  const [end, setEnd] = useState(() => (atOnce ? now + initial * 1000 : 0))
  const seconds = Math.max(0, Math.round((end - now) / 1000))
  const counting = seconds > 0
  useTicker(counting && 1000, () => setNow(Date.now()))

  function start(from = initial) {
    const begun = Date.now()
    setNow(begun)
    setEnd(begun + Math.max(1, from) * 1000)
  }
  return { seconds, counting, start }
}
