import { useEffect, useEffectEvent } from 'react'

/**
 * Calls `tick` every `period` ms, and not at all while that is false. For clocks, slides and what
 * the device sends: to read something again and again, give its query a `refetchInterval`.
 * The period begins anew when `round` changes.
 */
export function useTicker(period: number | false, tick: () => void, round?: unknown) {
  const onTick = useEffectEvent(tick)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new round is a reason to begin anew
  useEffect(() => {
    if (period === false) return
    const timer = setInterval(() => onTick(), period)
    return () => clearInterval(timer)
  }, [period, round])
}
