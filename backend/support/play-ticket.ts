import type { Scene } from '../core/levers'
import { moveTicket, type TicketMove } from './ticket-moves'
import { supportTickets } from './ticket-record'

interface Played {
  /** The newest ticket is meant when there is no id. */
  id?: number
  move: TicketMove
  /** The message, or the ruling. */
  text?: string
}

/** A shortcut for tests past the ticket desk. Tells the new status. */
export function playTicket(scene: Scene, { id, move, text }: Played) {
  const tickets = scene.db(supportTickets)
  const ticket = id === undefined ? tickets.last() : tickets.get(id)
  if (!ticket) throw new Error(`No ticket ${id}`)
  return moveTicket(scene, ticket, move, { text }).status
}
