import { queryOptions } from '@tanstack/react-query'
import { safeArray, safeObject } from '@/core/format/safe'
import { readAuthByRole, VISITS_KEY } from '@/core/logins/saved-logins'
import { isStillHers } from '@/core/status/order-status'
import { inTurn } from '@/core/storage/in-turn'
import { secureStore } from '@/core/storage/secure-store'
import type { CaregiverOrder } from './caregiver-order'

/**
 * A visit that she has accepted, as the backend last told it. The phone keeps it until the order is
 * over or no longer hers, for the cellar in which nothing can be read.
 */
export interface KeptVisit {
  order: CaregiverOrder
  /** When it was read, by the phone's clock. */
  readAt: number
}

/**
 * Elders' ID numbers stay at the backend, wherever an order holds them. All else is kept: each
 * warning that was lost here would read as if there were nothing to heed.
 */
const withoutIdNumbers = (field: string, value: unknown) =>
  /id_?card/i.test(field) ? undefined : value

async function readVisits(caregiverId: string) {
  const text = await secureStore.get(VISITS_KEY).catch(() => null)
  const kept = safeObject(parse(text))
  return kept.caregiverId === caregiverId ? safeArray<KeptVisit>(kept.visits) : []
}

function parse(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null')
  } catch {
    return null
  }
}

/** Whether she is at work, by what the phone was last told. */
export const isServingNow = async (caregiverId: string) =>
  (await readVisits(caregiverId)).some(
    ({ order }) => order.status === 'in_service' && !order.end_time,
  )

export const keptVisits = (caregiverId: string) =>
  queryOptions({
    queryKey: ['kept-visits', caregiverId],
    queryFn: () => readVisits(caregiverId),
    gcTime: 0,
  })

/** Changes the kept visits, and never fails: a phone without a copy needs the line, as ever. */
const change = (caregiverId: string, to: (visits: KeptVisit[]) => KeptVisit[]) =>
  inTurn(VISITS_KEY, async () => {
    const visits = to(await readVisits(caregiverId))
    if (visits.length === 0) return secureStore.remove(VISITS_KEY)
    await secureStore.set(VISITS_KEY, JSON.stringify({ caregiverId, visits }, withoutIdNumbers))
    // The login may have ended in between, and has taken the copies of then with it.
    const login = await readAuthByRole('caregiver')
    if (String(login?.profile?.id) !== caregiverId) await secureStore.remove(VISITS_KEY)
  }).catch(() => {})

/** Removes what another caregiver has left on this phone. */
export const forgetOthersVisits = (caregiverId: string) => change(caregiverId, (visits) => visits)

const copyOf = (order: CaregiverOrder, readAt: number): KeptVisit[] =>
  isStillHers(order) ? [{ order: { ...order, isKept: true }, readAt }] : []

/** Keeps all visits that she has accepted, and no other. */
export const keepVisits = (caregiverId: string, orders: CaregiverOrder[], readAt: number) =>
  change(caregiverId, () => orders.flatMap((order) => copyOf(order, readAt)))

const without = (visits: KeptVisit[], id: number) => visits.filter(({ order }) => order.id !== id)

/** Keeps one order as it is now: not at all, when it is no accepted visit any more. */
export const keepVisit = (caregiverId: string, order: CaregiverOrder, readAt: number) =>
  change(caregiverId, (visits) => [...without(visits, order.id), ...copyOf(order, readAt)])

export const forgetVisit = (caregiverId: string, id: number) =>
  change(caregiverId, (visits) => without(visits, id))
