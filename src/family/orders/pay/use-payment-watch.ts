import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { paymentState } from './pay-requests'

const PERIOD = 3000

type Handlers = Record<'paid' | 'ended' | 'late', () => void>

/**
 * Asks the server until it says that the order is paid, also while the user is at the channel's
 * page. `since` is when the payment was created; nothing is asked without one.
 */
export function usePaymentWatch(orderId: number, since: number | undefined, on: Handlers) {
  const { data: state } = useQuery({
    ...paymentState(orderId, since ?? 0),
    enabled: since !== undefined,
    refetchInterval: (query) => query.state.data === 'open' && PERIOD,
    refetchIntervalInBackground: true,
  })
  const tell = useEffectEvent((outcome: keyof Handlers) => on[outcome]())
  useEffect(() => {
    if (state !== 'open') tell(state)
  }, [state])
}
