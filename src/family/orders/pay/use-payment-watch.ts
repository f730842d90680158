import { type QueryKey, queryOptions, useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'

const PERIOD = 3000
const WAITING_LIMIT = 120_000

/** Whether the server may still be asked about a payment that was created then. */
export const isPaymentAwaited = (since: number) => Date.now() - since <= WAITING_LIMIT

/** An order of services or of goods, and how to ask the server whether it is paid. */
export interface Payable {
  key: QueryKey
  readState: () => Promise<'paid' | 'ended' | 'open'>
}

type PaymentState = 'paid' | 'ended' | 'open' | 'late'

/** How the payment that was created at `since` stands. Without an answer it is still open. */
const paymentState = ({ key, readState }: Payable, since: number) =>
  queryOptions({
    queryKey: ['payment-state', key, since],
    queryFn: async (): Promise<PaymentState> => {
      const state = await readState().catch(() => 'open' as const)
      return state === 'open' && !isPaymentAwaited(since) ? 'late' : state
    },
    // Nobody has paid in the moment of its creation: only an interval asks.
    initialData: 'open' as PaymentState,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
  })

type Handlers = Record<'paid' | 'ended' | 'late', () => void>

/**
 * Asks the server until it says that the order is paid, also while the user is at the channel's
 * page. `since` is when the payment was created; nothing is asked without one.
 */
export function usePaymentWatch(order: Payable, since: number | undefined, on: Handlers) {
  const { data: state } = useQuery({
    ...paymentState(order, since ?? 0),
    enabled: since !== undefined,
    refetchInterval: (query) => query.state.data === 'open' && PERIOD,
    refetchIntervalInBackground: true,
  })
  const tell = useEffectEvent((outcome: keyof Handlers) => on[outcome]())
  useEffect(() => {
    if (state !== 'open') tell(state)
  }, [state])
}
