import type { DispatchPush } from '@/console/orders/order-types'
import type { ServiceOrder } from '@/domain/orders/service-order'
import { awaitsPlan } from '../care-plans/plan-required'
import { readConfigs } from '../console/configs'
import { collection, type Db, type Row } from '../core/store'
import { DISPATCH_SCHEDULE } from './dispatch-settings'
import type { OrderRecord } from './order-record'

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

export function expirePushes(db: Db, now: number) {
  for (const { id } of db(pushes).list({ result: 'pending' }, (one) => one.expiresAt <= now)) {
    db(pushes).update(id, { result: 'timeout' })
  }
}

export const hasDeclined = ({ declined = [] }: OrderRecord, accountId: number) =>
  declined.some(({ by }) => by === accountId)

/** Ends the pushes of an order that is offered anew, or to nobody any more. */
export function endPushes(db: Db, order: OrderRecord) {
  for (const { id, caregiver_id } of waitingPushes(db, order.id)) {
    db(pushes).update(id, { result: hasDeclined(order, caregiver_id) ? 'rejected' : 'timeout' })
  }
}

/** Ends the pushes that an order's new state has answered. */
export function settlePushes(db: Db, order: OrderRecord) {
  for (const push of waitingPushes(db, order.id)) {
    db(pushes).update(push.id, { result: resultOf(push, order) })
  }
}

function resultOf(push: Push, order: OrderRecord) {
  const { status, caregiver_id } = order
  if (hasDeclined(order, push.caregiver_id)) return 'rejected'
  if (caregiver_id !== undefined && caregiver_id !== push.caregiver_id) return 'superseded'
  if (status === 'pending_dispatch') return 'pending'
  // Of an order that is called off, the time to answer is over.
  return status === 'pending_visit' ? 'accepted' : 'timeout'
}

/** What the family sees of the search for its caregiver. */
export function dispatchProgress(db: Db, order: OrderRecord): ServiceOrder['dispatch_progress'] {
  if (order.caregiver) return { phase: 'accepted', accepted_by: order.caregiver.name }
  if (order.caregiver_id !== undefined) return { phase: 'assigned' }
  if (order.made?.lapse !== undefined) return { phase: 'lapsed', nobody_home: order.nobody_home }
  if (awaitsPlan(db, order)) return { phase: 'plan' }
  if (!order.push_ids) return undefined
  const asked = order.push_ids.map((id) => db(pushes).get(id)!)
  if (!asked.some(({ result }) => result === 'pending')) return { phase: 'hall' }
  const pushed = asked.map((push) => ({ result: push.result, distance: distanceLabel(push) }))
  return { phase: 'pushing', pushed_count: pushed.length, pushed }
}
