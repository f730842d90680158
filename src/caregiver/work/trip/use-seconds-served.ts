import { useEffect, useState } from 'react'
import { serverNow } from '@/core/api/server-clock'
import { secondsServed } from './service-time'
import type { TripOrder } from './trip-requests'

/** Changes every second: for the small components that show it. */
export function useSecondsServed(order: TripOrder) {
  const [now, setNow] = useState(serverNow)
  useEffect(() => {
    const timer = setInterval(() => setNow(serverNow()), 1000)
    return () => clearInterval(timer)
  }, [])
  return secondsServed(order, now)
}
