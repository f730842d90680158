// What the other consoles take from the orders.
export { OrderLink, useOrderLink } from './order-link'
export { useStopQuestion } from './stop-question'
