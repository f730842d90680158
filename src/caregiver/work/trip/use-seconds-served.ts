import { useState } from 'react'
import { serverNow } from '@/core/api/server-clock'
import { useTicker } from '@/core/use-ticker'
import { secondsServed } from './service-time'
import type { TripOrder } from './trip-requests'

/**
 * How long the service has lasted. It changes every second: for the small components that show it.
 */
export function useSecondsServed(order: TripOrder) {
  const [now, setNow] = useState(serverNow)
  useTicker(1000, () => setNow(serverNow()))
  return secondsServed(order, now)
}
