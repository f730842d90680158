import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { queryClient } from '@/core/query/query-client'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { isOver } from '@/core/status/order-status'
import type { OldNews } from '@/core/ui/old-news'
import { useTicker } from '@/core/use-ticker'
import { useAuth } from '@/session/auth-context'
import { useRequireAuth } from '@/session/use-require-auth'
import { forgetVisit, keepVisit, keptVisits } from '../kept-visits'
import { isRefusal } from '../work-requests'
import { isGone, type TripOrder, tripOrder } from './trip-requests'

/** An order on the screen: what its cards and steps work with. */
export interface Trip {
  order: TripOrder
  caregiverId: string
  /** Set while the backend does not answer, and the order is shown as it was. */
  oldNews?: OldNews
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
/** How long a first answer may take before the phone's own copy stands in. */
const PATIENCE_MS = 2000
const MINUTE = 60_000

/**
 * The order that the route names. A reload that fails leaves it as it was, and without a first
 * answer it is shown as this phone has kept it.
 */
export function useTrip(): TripState {
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  const { profile } = useAuth()
  const params = useSafeSearchParams(PARAMS)
  const id = params.id ?? params.orderId
  const hasId = id !== undefined
  const caregiverId = String(profile?.id)
  const { data, error, dataUpdatedAt, refetch } = useScreenQuery({
    ...tripOrder(id ?? 0, caregiverId),
    enabled: ready && hasId,
    // Families and staff change orders too, and she may be on her way. Nor does a line that breaks
    // between a step and its reload hold the next step back.
    refetchInterval: ({ state: { data, error } }) =>
      !data?.isTakenAway &&
      !data?.isGivenBack &&
      !(data && isOver(data)) &&
      !isRefusal(error) &&
      POLL_MS,
  })
  const isWanted = ready && !data && !isRefusal(error)
  const kept = useKeptVisit(caregiverId, id, isWanted && (error ? 'now' : 'soon'))
  useCopy(caregiverId, id, { data, error, dataUpdatedAt })
  const isTakenAway = isGone(error)
  const mayShow = isTakenAway || !isRefusal(error)
  const order = data ?? (kept && mayShow ? { ...kept.order, isTakenAway } : undefined)

  if (!ready) return { state: 'closed' }
  if (!hasId) return { state: 'missing' }
  if (!order) {
    if (!error) return { state: 'loading' }
    return isRefusal(error) ? { state: 'missing' } : { state: 'unreachable', error, retry: refetch }
  }
  return {
    state: 'shown',
    trip: {
      order,
      caregiverId,
      oldNews:
        !data || (error && !isRefusal(error))
          ? { error, readAt: data ? dataUpdatedAt : kept!.readAt }
          : undefined,
      async reloadOrder() {
        const fresh = await refetch()
        return fresh.isError ? undefined : fresh.data
      },
      noteGivenBack() {
        const { queryKey } = tripOrder(order.id, caregiverId)
        void queryClient.cancelQueries({ queryKey })
        queryClient.setQueryData(queryKey, { ...order, isGivenBack: true })
      },
    },
  }
}

/** The copy of a visit on this phone, from when it is wanted. */
function useKeptVisit(caregiverId: string, id: number | undefined, wanted: 'now' | 'soon' | false) {
  const [isLate, setLate] = useState(false)
  useTicker(wanted === 'soon' && !isLate && PATIENCE_MS, () => setLate(true))
  const isWanted = wanted === 'now' || (wanted === 'soon' && isLate)
  const { data } = useQuery({ ...keptVisits(caregiverId), enabled: isWanted })
  return data?.find(({ order }) => order.id === id)
}

type Answer = { data?: TripOrder; error: Error | null; dataUpdatedAt: number }

/** Keeps this phone's copy as new as the answers, to the minute. */
function useCopy(caregiverId: string, id: number | undefined, answer: Answer) {
  const { data, error, dataUpdatedAt } = answer
  const isLost = isGone(error) || !!data?.isTakenAway || !!data?.isGivenBack
  const keep = useEffectEvent(() => {
    if (id === undefined) return
    if (isLost) void forgetVisit(caregiverId, id)
    else if (data) void keepVisit(caregiverId, data, dataUpdatedAt)
  })
  const minute = Math.floor(dataUpdatedAt / MINUTE)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each is a reason to write it anew
  useEffect(() => keep(), [data, minute, isLost])
}

/** Leads back, or to the hall when a link or a reload has opened the screen. */
export function useLeave() {
  const router = useSafeRouter()
  return () => router.backOr('/hall')
}
