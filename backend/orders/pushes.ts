import type { DispatchPush } from '@/console/orders/order-types'
import type { ServiceOrder } from '@/domain/orders/service-order'
import { awaitsPlan } from '../care-plans/plan-required'
import { readConfigs } from '../console/configs'
import { collection, type Db, type Row } from '../core/store'
import { DISPATCH_SCHEDULE } from './dispatch-settings'
import { isHospitals, type OrderRecord } from './order-record'
import { isGivenUp, lastCall } from './search-times'
import { isBehindClosedDoor } from './steps'

/** The platform has asked a caregiver to take an order. */
export interface Push extends Row {
  order_id: number
  city_id?: number
  caregiver_id: number
  /** In metres. */
  distance: number
  at: number
  expiresAt: number
  result: DispatchPush['result']
}

export const pushes = collection<Push>('dispatch_pushes', ['order_id', 'result', 'city_id'])

/** What was tried besides the pushes: by staff, or by the platform without finding anybody. */
interface Attempt extends Row {
  order_id: number
  mode: 'auto' | 'manual'
  caregiver_id?: number
  result: string
  reason?: string
  /** Who has forced it through which failed checks. */
  override?: { admin_name: string; checks: string[] }
  at: number
}

export const dispatchAttempts = collection<Attempt>('dispatch_attempts', ['order_id'])

export const distanceLabel = ({ distance }: Push) => `${(distance / 1000).toFixed(1)}公里`

export const waitingPushes = (db: Db, order_id: number) =>
  db(pushes).list({ order_id, result: 'pending' })

/**
 * Whether an order is kept for others: while those who were asked may still answer, nobody else
 * gets it.
 */
export function isKeptForOthers(db: Db, { id }: OrderRecord, accountId: number) {
  const waiting = waitingPushes(db, id)
  return (
    waiting.length > 0 &&
    !waiting.some(({ caregiver_id }) => caregiver_id === accountId) &&
    readConfigs(db, DISPATCH_SCHEDULE).auto_dispatch_enabled
  )
}

/** What the family sees of the search for its caregiver. */
export function dispatchProgress(
  db: Db,
  order: OrderRecord,
  now: number,
): ServiceOrder['dispatch_progress'] {
  if (order.caregiver) return { phase: 'accepted', accepted_by: order.caregiver.name }
  if (isHospitals(order)) return undefined
  if (order.caregiver_id !== undefined) return { phase: 'assigned' }
  if (isGivenUp(order, now)) {
    return { phase: 'lapsed', nobody_home: isBehindClosedDoor(order) || undefined }
  }
  if (lastCall(order) <= now) return { phase: 'staff' }
  if (awaitsPlan(db, order)) return { phase: 'plan' }
  const asked = (order.offer?.push_ids ?? []).map((id) => db(pushes).get(id)!)
  if (!asked.some(({ result }) => result === 'pending')) return { phase: 'hall' }
  const pushed = asked.map((push) => ({ result: push.result, distance: distanceLabel(push) }))
  return { phase: 'pushing', pushed_count: pushed.length, pushed }
}
