import type { Versioned } from '@/core/api/api'
import { read } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import type { ShownAgreements } from '../checkout/booking-agreements'
import { placeOrder } from '../place-order'

/** One date of an activity. */
export interface ActivitySession {
  id: number
  /** Names its day, hour and place: the sign-up brings it. */
  version?: string
  title?: string
  /** How the date stands. Only an "open" one can be signed up for. */
  status: 'open' | 'ongoing' | (string & {})
  session_date: string
  session_time: string
  location: string
  total_slots: number | string
  booked_slots: number | string
  remaining_slots: number | string
  /** In yuan, for each guest: that of its city. */
  price?: number
}

/** What the sessions say of their activity, also where the city's catalogue lacks it. */
type Activity = Pick<CatalogItem, 'id' | 'name' | 'other_names' | 'require_travel_agreement'>

interface SessionsAnswer {
  sessions?: ActivitySession[]
  item?: Activity | null
}

export const activitySessions = (itemId: number | undefined, cityId: number | null) => ({
  queryKey: ['catalog', 'activity-sessions', itemId, cityId],
  queryFn: async () => {
    const answer = await read<SessionsAnswer>('/api/v1/catalog/activities/sessions', {
      query: { itemId, cityId },
    })
    return { sessions: safeArray(answer.sessions), item: answer.item ?? undefined }
  },
})

export interface ActivityOrderRequest {
  elderId: number
  itemId: number
  sessionId: number
  participantCount: number
  /** What the family has seen: the backend refuses another total. */
  clientTotal: number
  agreedAgreement: true
  /** Whether the travel notice is accepted, which only outings ask for. */
  agreedTravel?: true
  shownAgreements?: ShownAgreements
}

export const placeActivityOrder = (body: Versioned<ActivityOrderRequest>) =>
  placeOrder('/api/v1/orders/activity', body)
