import { queryOptions } from '@tanstack/react-query'
import { safeArray, safeObject } from '@/core/format/safe'
import { readAuthByRole, VISITS_KEY } from '@/core/logins/saved-logins'
import { inTurn } from '@/core/storage/in-turn'
import { secureStore } from '@/core/storage/secure-store'
import type { CaregiverOrder } from './caregiver-order'
import { isInTrip } from './order-facts'

/**
 * A visit that she has accepted, as the backend last told it. The phone keeps it until the order is
 * over or no longer hers, for the cellar in which nothing can be read.
 */
export interface KeptVisit {
  order: CaregiverOrder
  /** When it was read, by the phone's clock. */
  readAt: number
}

/** What a visit needs. All else stays at the backend, as do the elders' ID numbers. */
const NEEDED = [
  'id',
  'order_no',
  'status',
  'caregiver_id',
  'order_type',
  'package_id',
  'biz_block',
  'scheduled_date',
  'scheduled_time',
  'items_snapshot',
  'extra_caregiver',
  'caregiver_count',
  'tools_snapshot',
  'address_snapshot',
  'family_phone',
  'elder',
  'elders_snapshot',
  'elder_name',
  'elder_age',
  'elder_condition',
  'estimatedIncome',
  'undone_costs',
  'travel_fee',
  'travel_mode',
  'recording_failed',
  'arrived_at',
  'start_time',
  'end_time',
  'duration_min',
] as const satisfies (keyof CaregiverOrder)[]

function neededOf(order: CaregiverOrder): CaregiverOrder {
  const needed = Object.fromEntries(NEEDED.map((field) => [field, order[field]]))
  return {
    ...(needed as unknown as CaregiverOrder),
    elder: order.elder && { ...order.elder, id_card_no: undefined },
    elders_snapshot: order.elders_snapshot?.map((elder) => ({
      ...elder,
      elder_id_card_masked: undefined,
    })),
    isKept: true,
  }
}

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

export const keptVisits = (caregiverId: string) =>
  queryOptions({
    queryKey: ['kept-visits', caregiverId],
    queryFn: () => readVisits(caregiverId),
    gcTime: 0,
  })

/** Never fails: without a copy the line is needed, as ever. */
const change = (caregiverId: string, to: (visits: KeptVisit[]) => KeptVisit[]) =>
  inTurn(VISITS_KEY, async () => {
    const visits = to(await readVisits(caregiverId))
    if (visits.length === 0) return secureStore.remove(VISITS_KEY)
    await secureStore.set(VISITS_KEY, JSON.stringify({ caregiverId, visits }))
    // The login may have ended in between, and has taken the copies of then with it.
    const login = await readAuthByRole('caregiver')
    if (String(login?.profile?.id) !== caregiverId) await secureStore.remove(VISITS_KEY)
  }).catch(() => {})

/** Removes what another caregiver has left on this phone. */
export const forgetOthersVisits = (caregiverId: string) => change(caregiverId, (visits) => visits)

const copyOf = (order: CaregiverOrder, readAt: number) =>
  isInTrip(order) ? [{ order: neededOf(order), readAt }] : []

/** Keeps all visits that she has accepted, and no other. */
export const keepVisits = (caregiverId: string, orders: CaregiverOrder[], readAt: number) =>
  change(caregiverId, () => orders.flatMap((order) => copyOf(order, readAt)))

const without = (visits: KeptVisit[], id: number) => visits.filter(({ order }) => order.id !== id)

/** Keeps one order as it is now: not at all, when it is no accepted visit any more. */
export const keepVisit = (caregiverId: string, order: CaregiverOrder, readAt: number) =>
  change(caregiverId, (visits) => [...without(visits, order.id), ...copyOf(order, readAt)])

export const forgetVisit = (caregiverId: string, id: number) =>
  change(caregiverId, (visits) => without(visits, id))
