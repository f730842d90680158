import { caregiversNear } from '../caregiver/care-workers'
import type { Db } from '../core/store'
import type { OrderRecord } from './order-record'

type Offered = Pick<OrderRecord, 'dispatch_progress'>

/** Offers an order to the caregivers around, or leaves it in the hall for those who look there. */
export function offerOrder(db: Db, order: OrderRecord, notTo?: number): Offered {
  const { lat, lng } = order.address_snapshot ?? {}
  const isPushed = order.order_mode === 'auto' && typeof lat === 'number' && typeof lng === 'number'
  const near = isPushed ? caregiversNear(db, { lat, lng }) : []
  const pushed = near
    .filter(({ accountId }) => accountId !== notTo)
    .map(({ distance }) => ({ result: 'pending', distance: `${(distance / 1000).toFixed(1)}公里` }))
  if (pushed.length === 0) return { dispatch_progress: { phase: 'hall' } }
  return { dispatch_progress: { phase: 'pushing', pushed_count: pushed.length, pushed } }
}

export const acceptedBy = (name: string): Offered => ({
  dispatch_progress: { phase: 'accepted', accepted_by: name },
})
