import { useEffect, useState } from 'react'
import { secondsServed } from './service-time'
import type { TripOrder } from './trip-requests'

/** Changes every second: for the small components that show it. */
export function useSecondsServed(order: TripOrder) {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000)
    return () => clearInterval(timer)
  }, [])
  return secondsServed(order, now + order.clockLead)
}
