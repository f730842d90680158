// What the other consoles take from the orders.
export { useStopQuestion } from './stop-question'
