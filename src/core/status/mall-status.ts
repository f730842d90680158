import { askAbout } from './status-table'

/** Every status of an order of goods. */
export type MallOrderStatus =
  | 'pending_payment'
  | 'pending_shipment'
  | 'shipped'
  | 'completed'
  | 'cancelled'
  | 'refunding'
  | 'refunded'

interface Meaning {
  /** The family has paid for it, and perhaps got its money back. */
  isSold?: true
  /** Who brings it on: "desk" are the mall's staff. */
  waitsFor?: 'family' | 'desk'
  /** Somebody wants the order to end without its goods, or it has. */
  isWithdrawn?: true
}

/** What each status means, as `order-status.ts` has it for services. */
const { question, statusesThat } = askAbout<MallOrderStatus, Meaning>({
  pending_payment: { waitsFor: 'family' },
  pending_shipment: { isSold: true, waitsFor: 'desk' },
  shipped: { isSold: true, waitsFor: 'family' },
  completed: { isSold: true },
  cancelled: { isWithdrawn: true },
  refunding: { isSold: true, waitsFor: 'desk', isWithdrawn: true },
  refunded: { isSold: true, isWithdrawn: true },
})

export { statusesThat }

/** It was paid for, also if the money has gone back since. */
export const isSold = question((meaning) => meaning.isSold === true)

/** Paid for, and nobody has asked for the money back. Goods that were received can still go back. */
export const isBought = question((meaning) => meaning.isSold === true && !meaning.isWithdrawn)

/** Paid for and not over: its goods or its money are on their way. */
export const isOnItsWay = question((meaning) => meaning.isSold === true && !!meaning.waitsFor)

/** Staff have to send its goods, or to decide on its refund. */
export const waitsForDesk = question(({ waitsFor }) => waitsFor === 'desk')

/** Nothing follows any more. */
export const isOver = question(({ waitsFor }) => waitsFor === undefined)

/** The order has ended without its goods. */
export const isCalledOff = question(
  ({ waitsFor, isWithdrawn }) => waitsFor === undefined && isWithdrawn === true,
)
