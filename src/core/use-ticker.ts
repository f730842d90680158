import { useEffect, useEffectEvent } from 'react'

/**
 * Calls `tick` every `period` ms, and not at all while that is false. For clocks, slides and what
 * the device sends: to read something again and again, give its query a `refetchInterval`.
 */
export function useTicker(period: number | false, tick: () => void) {
  const onTick = useEffectEvent(tick)
  useEffect(() => {
    if (period === false) return
    const timer = setInterval(() => onTick(), period)
    return () => clearInterval(timer)
  }, [period])
}
