import { useEffect, useEffectEvent } from 'react'

const PERIOD = 8000

type Pool = { refetch: (options: { cancelRefetch: boolean }) => unknown }

/** Unlike a query's own interval this goes on under other screens and in the background. */
export function usePoolPoll(pool: Pool, isOn: boolean) {
  // On a slow network each tick would otherwise throw away the answer that is under way.
  const read = useEffectEvent(() => pool.refetch({ cancelRefetch: false }))
  useEffect(() => {
    if (!isOn) return
    const timer = setInterval(() => read(), PERIOD)
    return () => clearInterval(timer)
  }, [isOn])
}
