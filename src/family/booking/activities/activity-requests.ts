import { api } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import type { CatalogItem } from '@/family/catalog/catalog-item'
import type { ServiceOrder } from '@/family/orders/service-order'

/** One date of an activity. */
export interface ActivitySession {
  id: number
  title?: string
  /** Only an "open" one can be signed up for. */
  status: 'open' | 'ongoing' | (string & {})
  session_date: string
  session_time: string
  location: string
  total_slots: number | string
  booked_slots: number | string
  remaining_slots: number | string
}

/** What the sessions say of their activity, also where the city's catalogue lacks it. */
type Activity = Pick<CatalogItem, 'id' | 'name' | 'require_travel_agreement'>

interface SessionsAnswer {
  sessions?: ActivitySession[]
  item?: Activity | null
}

export const activitySessions = (itemId: number, cityId: number | null) => ({
  queryKey: ['catalog', 'activity-sessions', itemId, cityId],
  queryFn: async () => {
    const city = cityId === null ? '' : `&cityId=${cityId}`
    const path = `/api/v1/catalog/activities/sessions?itemId=${itemId}${city}`
    const answer = await api<SessionsAnswer | null>(path)
    if (!answer || 'error' in answer) throw new Error('The answer holds no sessions')
    return { sessions: safeArray(answer.sessions), item: answer.item ?? undefined }
  },
})

export interface ActivityOrderRequest {
  elderId: number
  itemId: number
  sessionId: number
  participantCount: number
  agreedAgreement: true
  /** For outings only. */
  agreedTravel?: true
}

/** Sent once: the family decides whether to try again. */
export async function placeActivityOrder(body: ActivityOrderRequest): Promise<ServiceOrder> {
  const path = '/api/v1/orders/activity'
  const order = await api<ServiceOrder>(path, { method: 'POST', body, noRetry: true })
  if (!(Number(order?.id) > 0)) throw new Error('The answer is no order')
  return order
}
