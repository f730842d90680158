/** What a family or a caregiver has asked of customer service. */
export interface SupportTicket {
  id: number
  /** "consult" or "complaint". */
  category: string
  status: string
  subject: string
  /** The order that it is about, of services or of goods. */
  orderId?: number
  mallOrder?: { id: number; order_no: string }
  /** The family's complaint of which it tells a caregiver: she has asked nothing by it herself. */
  complaintId?: number
  lastMessage?: string
  /** Who works on the ticket: headquarters, or the customer service of a city. */
  handledBy: 'hq' | 'city'
  cityName?: string
  messageCount: number
  /** Headquarters' last word. */
  ruling?: string
  /** The filer's answer to whether it is solved. */
  userFeedback?: string
  /** Who filed the ticket: a family has this id, a caregiver `caregiverId`. */
  userId?: number
  caregiverId?: number
  createdAt: string
  updatedAt?: string
}

export type WrappedTicket = SupportTicket & { ticket?: SupportTicket | null }

/** Gives a ticket its usual shape. It may come inside an object of its own. */
export const normalizeTicket = (given: WrappedTicket): SupportTicket =>
  given.ticket && typeof given.ticket === 'object' ? given.ticket : given

/** How often an open ticket is read again, in ms: the other side may be writing. */
export const THREAD_POLL = 3000

export interface SupportTicketMessage {
  id: number
  /** Who has written: "user", "city", "hq" or "system". */
  sender: string
  content: string
  createdAt?: string
}

export interface TicketThread {
  ticket: SupportTicket
  messages: SupportTicketMessage[]
}
