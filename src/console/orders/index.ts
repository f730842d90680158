// What the other consoles take from the orders.
export { OrderLink, useOrderLink } from './order-link'
export type { OrdersAhead } from './order-types'
export { useStopQuestion } from './stop-question'
