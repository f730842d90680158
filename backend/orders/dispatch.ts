import { awaitsPlan } from '../care-plans/plan-required'
import { caregiversNear } from '../caregiver/care-workers'
import { misfit } from '../caregiver/order-fit'
import { isScheduled } from '../caregiver/schedule'
import { mayTakeOrders } from '../caregiver/standing'
import { readConfigs } from '../console/configs'
import { accounts } from '../core/auth'
import { MINUTE } from '../core/clock'
import { collection, type Db, type Row } from '../core/store'
import { isPresent } from '../device/presence'
import { recheckStateOf } from '../identity/recheck-state'
import { DISPATCH_RULES, DISPATCH_SCHEDULE, RADIUS_LIMIT } from './dispatch-settings'
import { isHospitals, type OrderRecord, placeOfOrder } from './order-record'
import { endPushes, hasDeclined, pushes } from './pushes'
import { hasLapsed } from './search-times'
import { stoppedItem } from './stopped'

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

/**
 * Pushes an order to the nearest caregivers whom it fits and whose app is open, but not to the one
 * who has it now. Without any it stands in the hall at once. What comes back belongs into the order.
 */
export function offerOrder(db: Db, order: OrderRecord, now: number) {
  if (isHospitals(order) || awaitsPlan(db, order)) return {}
  const { id: order_id, city_id } = order
  endPushes(db, order)
  const settings = readConfigs(db, { ...RADIUS_LIMIT, ...DISPATCH_RULES, ...DISPATCH_SCHEDULE })
  const place = placeOfOrder(order)
  const isAutomatic = order.order_mode === 'auto' && settings.auto_dispatch_enabled
  if (!isAutomatic || !place || hasLapsed(order, now) || stoppedItem(db, order)) {
    return { push_ids: [] }
  }

  const km = Math.min(settings.dispatch_radius_km, settings.dispatchRadiusKm)
  const asked = caregiversNear(db, place, km * 1000)
    .filter(
      ({ accountId }) =>
        accountId !== order.caregiver_id &&
        !hasDeclined(order, accountId) &&
        isPresent(db, accountId, now) &&
        mayTakeOrders(db, db(accounts).get(accountId), now) &&
        !recheckStateOf(db, accountId, now).barsOrders &&
        isScheduled(db, accountId, order) &&
        !misfit(db, accountId, order),
    )
    .slice(0, settings.push_count)
  if (asked.length === 0) {
    const reason = `${km} 公里内没有在线且符合条件的护理员`
    db(dispatchAttempts).insert({ order_id, mode: 'auto', result: '进入抢单大厅', reason, at: now })
  }
  const expiresAt = now + settings.push_timeout_min * MINUTE
  const push = { order_id, city_id, at: now, expiresAt, result: 'pending' } as const
  return {
    push_ids: asked.map(
      ({ accountId, distance }) =>
        db(pushes).insert({ ...push, caregiver_id: accountId, distance }).id,
    ),
  }
}
