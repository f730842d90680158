import { isSame, seal } from '../files/secret'

export const CASHIER = '/api/v1/pay/cashier'

/** The ticket of a payment: the same for each creation of it, and nothing to guess. */
const ticketOf = (paymentId: number) => `${paymentId}.${seal('cashier', paymentId)}`

export const cashierAddress = (request: Request, paymentId: number) =>
  new URL(`${CASHIER}?ticket=${ticketOf(paymentId)}`, request.url).href

/** The payment that a ticket opens. */
export function paymentIdOf(ticket: string): number | undefined {
  const id = Number(ticket.split('.')[0])
  return isSame(ticket, ticketOf(id)) ? id : undefined
}
