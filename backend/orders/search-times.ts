import { DAY, HOUR, MINUTE, timeAt } from '../core/clock'
import { isHospitals, latestVisitTime, type OrderRecord, PLATFORM, visitTime } from './order-record'

// Until when somebody is looked for who comes to a visit, and by whom.

/** How long the platform may look for somebody who comes "at once". */
const SEARCH_TIME = 30 * MINUTE

/** "At once" is booked with whatever hour stood there, and the search begins with the payment. */
function searchEnd({ events, created_at }: OrderRecord) {
  const paid = events.find(({ event }) => event === 'paid')
  return Date.parse(paid?.created_at ?? created_at) + SEARCH_TIME
}

/** How long the platform looks alone, after the latest that has happened to an order. */
const FIRST_SEARCH = 10 * MINUTE
/** How long before midnight staff see to the visits of the next day. */
const EVENING = 6 * HOUR
/** How long before a visit that was paid for on its own day staff see to it. */
const SAME_DAY = 4 * HOUR

/**
 * By when a caregiver should have accepted, in ms: from then on staff look for one, while somebody
 * can still be found.
 */
export function acceptDeadline(order: OrderRecord) {
  const { events, trail = [], created_at, scheduled_date = '' } = order
  const latest = [...events, ...trail].map((one) => one.created_at).sort()
  const due = created_at.startsWith(scheduled_date)
    ? visitTime(order) - SAME_DAY
    : timeAt(scheduled_date, '00:00') - EVENING
  return Math.max(due, Date.parse(latest.at(-1) ?? created_at) + FIRST_SEARCH)
}

/**
 * The moment from which nobody can come as booked, in ms: a visit is neither paid nor accepted
 * after it.
 */
export const lastCall = (order: OrderRecord) => Math.max(latestVisitTime(order), searchEnd(order))

/**
 * Until when staff may send somebody to a visit, in ms: late on its day is better than never, and
 * they have the family on the phone.
 */
export const lastDispatch = (order: OrderRecord) =>
  Math.max(lastCall(order), timeAt(order.scheduled_date!, '00:00') + DAY)

/** Whether no caregiver takes a visit any more by herself: its hour has passed, or was in vain. */
export const hasLapsed = (order: OrderRecord, now: number) =>
  order.made?.lapse !== undefined || lastCall(order) <= now

/** Paid for, but no caregiver has accepted in time. A hospital's order waits for none. */
export const isLeftWaiting = (order: OrderRecord, now: number) =>
  order.status === 'pending_dispatch' &&
  !isHospitals(order) &&
  (order.made?.alarm !== undefined || hasLapsed(order, now))

/** Whether somebody who had the order gave it back, or let her time to answer run out. */
export const isReturned = ({ made }: OrderRecord) =>
  made?.giveBack !== undefined || made?.passOn !== undefined

/**
 * Until when the next visit of a package is kept for the caregiver of the last one, whom the platform
 * has asked: a day, but the last day before the visit is for finding somebody else.
 */
export const keptUntil = (order: OrderRecord, asked: number) =>
  order.series && order.made?.assign === PLATFORM
    ? Math.min(asked + DAY, visitTime(order) - DAY)
    : undefined
