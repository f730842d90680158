import { caregiversNear } from '../caregiver/care-workers'
import type { Db } from '../core/store'
import { type OrderRecord, placeOfOrder } from './order-record'

type Offered = Pick<OrderRecord, 'dispatch_progress'>

/** Whom the platform asks by itself, the nearest first. */
export function offeredTo(db: Db, order: OrderRecord) {
  const place = order.order_mode === 'auto' ? placeOfOrder(order) : undefined
  const near = place ? caregiversNear(db, place) : []
  return near.filter(({ accountId }) => !hasDeclined(order, accountId))
}

export const hasDeclined = ({ declined = [] }: OrderRecord, accountId: number) =>
  declined.some(({ by }) => by === accountId)

/** Offers an order to the caregivers around, or leaves it in the hall for those who look there. */
export function offerOrder(db: Db, order: OrderRecord, notTo?: number): Offered {
  const pushed = offeredTo(db, order)
    .filter(({ accountId }) => accountId !== notTo)
    .map(({ distance }) => ({ result: 'pending', distance: `${(distance / 1000).toFixed(1)}公里` }))
  if (pushed.length === 0) return { dispatch_progress: { phase: 'hall' } }
  return { dispatch_progress: { phase: 'pushing', pushed_count: pushed.length, pushed } }
}

export const acceptedBy = (name: string): Offered => ({
  dispatch_progress: { phase: 'accepted', accepted_by: name },
})
