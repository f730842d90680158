import { askAbout } from './status-table'

/** Every status of a service order. "booked" is a sign-up for an activity that is paid. */
export type OrderStatus =
  | 'pending_payment'
  | 'paid'
  | 'pending_dispatch'
  | 'booked'
  | 'pending_visit'
  | 'pending_service'
  | 'in_service'
  | 'completed'
  | 'cancelled'
  | 'refunding'
  | 'refunded'

interface Meaning {
  /** How far the order is. A purchase that needs no visit is over as soon as it is paid. */
  phase: 'unpaid' | 'ahead' | 'begun' | 'over'
  /** Who brings it on: "taker" is whoever will accept it, "day" the day of the activity. */
  waitsFor?: 'family' | 'taker' | 'day' | 'caregiver' | 'finance'
  /** Somebody wants the order to end without its service, or it has. */
  isWithdrawn?: true
}

/**
 * What each status means. Whoever has to know it asks one of the questions below: a list of statuses
 * anywhere else is forgotten when a status is added.
 */
const { question, statusesThat } = askAbout<OrderStatus, Meaning>({
  pending_payment: { phase: 'unpaid', waitsFor: 'family' },
  paid: { phase: 'over' },
  pending_dispatch: { phase: 'ahead', waitsFor: 'taker' },
  booked: { phase: 'ahead', waitsFor: 'day' },
  pending_visit: { phase: 'ahead', waitsFor: 'caregiver' },
  pending_service: { phase: 'ahead', waitsFor: 'caregiver' },
  in_service: { phase: 'begun', waitsFor: 'caregiver' },
  completed: { phase: 'over' },
  cancelled: { phase: 'over', isWithdrawn: true },
  refunding: { phase: 'begun', waitsFor: 'finance', isWithdrawn: true },
  refunded: { phase: 'over', isWithdrawn: true },
})

export { statusesThat }

/** Paid for and not begun: a visit, or an activity. */
export const isAhead = question(({ phase }) => phase === 'ahead')

/** Paid for and not begun, and somebody has to come to the elder for it. */
export const isVisitAhead = question(
  ({ phase, waitsFor }) => phase === 'ahead' && waitsFor !== 'day',
)

/** Paid for, and no caregiver has accepted: an activity waits for its day alone. */
export const isUnaccepted = question(
  ({ phase, waitsFor }) => phase === 'ahead' && waitsFor !== 'caregiver',
)

/** A caregiver has accepted and has not begun. */
export const isAccepted = question(
  ({ phase, waitsFor }) => phase === 'ahead' && waitsFor === 'caregiver',
)

/** A caregiver has accepted, and the next step is hers. */
export const isInTrip = question(({ waitsFor }) => waitsFor === 'caregiver')

/**
 * Begun and not over. While finance decides on a refund the caregiver may still be with the elder.
 */
export const hasBegun = question(({ phase }) => phase === 'begun')

/** Paid for and not over. */
export const isUnderWay = question(({ phase }) => phase === 'ahead' || phase === 'begun')

/** An accepted order that is still its caregiver's, also while its refund is decided. */
export const isStillHers = question(
  ({ phase, waitsFor }) => phase === 'begun' || waitsFor === 'caregiver',
)

/** Nothing follows any more. */
export const isOver = question(({ phase }) => phase === 'over')

/** What was bought has been given: a visit is completed, or a purchase without one is paid. */
export const isDone = question(
  (meaning) => meaning.phase === 'over' && meaning.isWithdrawn !== true,
)

/** Not over, paid or not, and nobody wants it to end without its service. */
export const goesOn = question(
  (meaning) => meaning.phase !== 'over' && meaning.isWithdrawn !== true,
)

/** The order has ended without its service, or somebody wants it to. */
export const isWithdrawn = question((meaning) => meaning.isWithdrawn === true)

/** The order has ended without its service. */
export const isCalledOff = question(
  (meaning) => meaning.phase === 'over' && meaning.isWithdrawn === true,
)

/** Nobody has accepted it at its price, so that can still change. */
export const hasOpenPrice = question(
  ({ phase, waitsFor }) => phase === 'unpaid' || waitsFor === 'taker',
)

/** Paid for, and nobody wants the money back. */
export const isBought = question(
  (meaning) => meaning.phase !== 'unpaid' && meaning.isWithdrawn !== true,
)
