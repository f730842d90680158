import { queryClient } from '@/core/query/query-client'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { useAuth } from '@/session/auth-context'
import { useRequireAuth } from '@/session/use-require-auth'
import { isRefusal } from '../work-requests'
import { isClosed } from './stage'
import { type TripOrder, tripOrder } from './trip-requests'

/** An order on the screen: what its cards and steps work with. */
export interface Trip {
  order: TripOrder
  caregiverId: string
  /** Gives the order as it is now, or nothing when no answer comes. */
  reloadOrder: () => Promise<TripOrder | undefined>
  /** Lets the page stand as it is until she has left it: read anew, it would say that it is gone. */
  noteGivenBack: () => void
}

type TripState =
  | { state: 'closed' | 'loading' | 'missing' }
  | { state: 'unreachable'; error: unknown; retry: () => void }
  | { state: 'shown'; trip: Trip }

const PARAMS = { id: asId, orderId: asId }
const POLL_MS = 5000

/** The order that the route names. A reload that fails leaves it as it was. */
export function useTrip(): TripState {
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  const { profile } = useAuth()
  const params = useSafeSearchParams(PARAMS)
  const id = params.id ?? params.orderId
  const hasId = id !== undefined
  const { data, error, refetch } = useScreenQuery({
    ...tripOrder(id ?? 0),
    enabled: ready && hasId,
    // Families and staff change orders too, and she may be on her way. Nor does a line that breaks
    // between a step and its reload hold the next step back.
    refetchInterval: ({ state: { data, error } }) =>
      data &&
      !data.isWithdrawn &&
      !data.isGivenBack &&
      !isClosed(data) &&
      !isRefusal(error) &&
      POLL_MS,
  })

  if (!ready) return { state: 'closed' }
  if (!hasId) return { state: 'missing' }
  if (!data) {
    if (!error) return { state: 'loading' }
    return isRefusal(error) ? { state: 'missing' } : { state: 'unreachable', error, retry: refetch }
  }
  return {
    state: 'shown',
    trip: {
      order: data,
      caregiverId: String(profile?.id),
      async reloadOrder() {
        const fresh = await refetch()
        return fresh.isError ? undefined : fresh.data
      },
      noteGivenBack() {
        const { queryKey } = tripOrder(data.id)
        void queryClient.cancelQueries({ queryKey })
        queryClient.setQueryData(queryKey, { ...data, isGivenBack: true })
      },
    },
  }
}

/** Leads back, or to the hall when a link or a reload has opened the screen. */
export function useLeave() {
  const router = useSafeRouter()
  return () => router.backOr('/hall')
}
