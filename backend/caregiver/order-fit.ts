import { catalogItems } from '../catalog/items'
import { Refusal } from '../core/answer'
import type { Db } from '../core/store'
import type { OrderStatus } from '../orders/order-moves'
import type { OrderRecord } from '../orders/order-record'
import { workerOf } from './care-workers'
import { brokenRule } from './listen-rules'
import { cityIdOf } from './standing'

/** Paid for, and nobody's yet. */
export const isOpen = ({ status, caregiver_id }: OrderRecord) =>
  status === 'pending_dispatch' && caregiver_id === undefined

export const IN_TRIP: OrderStatus[] = ['pending_visit', 'pending_service', 'in_service']

export const isInTrip = ({ status }: OrderRecord) => IN_TRIP.includes(status)

/** Why an open order is not for this caregiver: the pools leave it out, and an accept says so. */
export function misfit(db: Db, accountId: number, order: OrderRecord): Refusal | undefined {
  if (order.city_id !== cityIdOf(db, accountId)) {
    return new Refusal(403, 'OTHER_CITY', '该订单不在您的服务城市')
  }
  const held = workerOf(db, accountId)?.certs ?? []
  for (const { id, name } of order.items_snapshot) {
    const needed = db(catalogItems).get(id)?.cert_types ?? []
    if (needed.length > 0 && !needed.some((cert) => held.includes(cert))) {
      return new Refusal(403, 'CERTIFICATE_MISSING', `「${name}」需持有${needed.join('或')}`)
    }
  }
  const rule = brokenRule(db, accountId, order)
  if (rule) return new Refusal(409, 'LISTEN_RULE', `该订单不符合您听单设置中的「${rule}」`)
}
