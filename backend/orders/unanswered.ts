import { shownNameOf } from '../caregiver/care-workers'
import { cityIdOf, isKeptFromOrders, mayTakeOrders } from '../caregiver/standing'
import { readConfigs } from '../console/configs'
import { accounts } from '../core/auth'
import { MINUTE } from '../core/clock'
import type { Db } from '../core/store'
import { raiseAlert } from '../quality/alert-record'
import { cancelRequestOf, openCancelRequest } from './cancel-request-record'
import { offerOrder } from './dispatch'
import { DISPATCH_SCHEDULE } from './dispatch-settings'
import { moveOrder } from './order-moves'
import { askForSomebody, visitText } from './order-notices'
import { isHeldForPlan, isHospitals, type OrderRecord, serviceOrders } from './order-record'
import { endPushes } from './pushes'
import { acceptDeadline, keptUntil, lastCall } from './search-times'

/**
 * Sees to the orders that nobody has accepted: takes them from who does not answer, calls staff while
 * somebody can still be found, and by the visit's hour asks the families to move them or to call
 * them off.
 */
export function endUnanswered(db: Db, now: number) {
  const waiting = db(serviceOrders).list(
    { status: 'pending_dispatch' },
    (order) => !isHospitals(order) && !openCancelRequest(db, order.id),
  )
  for (const found of waiting) {
    const order = isIgnored(db, found, now) ? passOn(db, found, now) : found
    if (order.made?.lapse !== undefined) continue
    if (lastCall(order) > now) callStaff(db, order, now)
    // Whom staff have just sent may still accept.
    else if (order.caregiver_id === undefined) {
      endPushes(db, order)
      raiseAlert(db, order, 'dispatch_failed', lastCall(order))
      moveOrder(db, order, 'lapse', { now, changes: { was_rejected: undefined } })
      const why = `${visitText(order)}的预约，请联系家属，当天仍可手动派单`
      askForSomebody(db, order, '预约时间已过，无护理员接单', why, now)
    }
  }
}

/** Whoever looks after the order believes that somebody comes: silence is told like a refusal. */
function passOn(db: Db, order: OrderRecord, now: number) {
  const silent = db(accounts).get(order.caregiver_id!)
  const changes = { caregiver_id: undefined, ...offerOrder(db, order, now) }
  const passed = moveOrder(db, order, 'passOn', { now, changes })!
  const title = `护理员${silent ? shownNameOf(silent) : ''}未接单`
  const why = `${visitText(order)}上门，派单已收回，请另派护理员`
  askForSomebody(db, order, title, why, now)
  return passed
}

function callStaff(db: Db, order: OrderRecord, now: number) {
  const due = acceptDeadline(order)
  if (order.made?.alarm !== undefined || due > now) return
  raiseAlert(db, order, 'dispatch_failed', due)
  moveOrder(db, order, 'alarm', { now })
  const [title, task] = isHeldForPlan(order)
    ? ['服务临近，护理计划尚未签字', '请制定当月护理计划，并联系家属签字']
    : ['服务临近，尚无护理员接单', '请手动派单']
  const why = `${visitText(order)}上门，${task}`
  askForSomebody(db, order, title, why, now)
}

/** How long staff wait for an answer once the visit's hour has come, whatever the settings say. */
const LATE_ANSWER = 10 * MINUTE

/**
 * An assigned caregiver has as long to answer as those to whom orders are pushed, and longer to keep
 * her family of each week.
 */
function isIgnored(db: Db, order: OrderRecord, now: number) {
  const { id, caregiver_id, events, city_id } = order
  const asked = events.findLast(({ event }) => event === 'dispatched')
  if (caregiver_id === undefined || !asked) return false
  const { push_timeout_min } = readConfigs(db, DISPATCH_SCHEDULE)
  // The time starts anew after a request to cancel: she could not answer while it was open.
  const { handled_at = asked.created_at } = cancelRequestOf(db, id) ?? {}
  const since = Math.max(Date.parse(asked.created_at), Date.parse(handled_at))
  const longest = push_timeout_min * MINUTE
  const patience = lastCall(order) <= now ? Math.min(longest, LATE_ANSWER) : longest
  const canAnswer = mayTakeOrders(db, db(accounts).get(caregiver_id), now)
  const kept = canAnswer ? keptUntil(order, since) : undefined
  const isLate = Math.max(since + patience, kept ?? 0) <= now
  const hasMovedAway = cityIdOf(db, caregiver_id) !== city_id
  return isLate || hasMovedAway || isKeptFromOrders(db, caregiver_id, now)
}
