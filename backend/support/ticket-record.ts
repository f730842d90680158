import type { SupportTicket, SupportTicketMessage } from '@/support/support-ticket'
import { localTime } from '../core/clock'
import { collection, type Db, type Row } from '../core/store'

/** One store for the apps and for the desk of customer service. */
export interface TicketRecord extends Row, Omit<SupportTicket, 'id'> {
  category: 'consult' | 'complaint'
  status: 'pending' | 'processing' | 'processed' | 'resolved' | 'escalated' | 'closed'
  content: string
  role: 'family' | 'caregiver'
  userName?: string
  userPhone?: string
  caregiverName?: string
  caregiverPhone?: string
  cityId: number | null
  /** Where it was filed from, and what it is about there. */
  source?: string
  sourceId?: string | number
  /** The city has passed it on to headquarters. */
  escalated?: boolean
}

interface MessageRecord extends Row, Omit<SupportTicketMessage, 'id'> {
  ticketId: number
  sender: 'user' | 'city' | 'hq' | 'system'
}

export const supportTickets = collection<TicketRecord>('support_tickets', ['userId', 'caregiverId'])
export const ticketMessages = collection<MessageRecord>('ticket_messages', ['ticketId'])

/** Adds to a ticket's thread, with what changes about the ticket thereby. */
export function addTicketMessage(
  db: Db,
  ticketId: number,
  { now, ...message }: Pick<MessageRecord, 'sender' | 'content'> & { now: number },
  changes: Partial<TicketRecord> = {},
) {
  const createdAt = localTime(now)
  db(ticketMessages).insert({ ...message, ticketId, createdAt })
  return db(supportTickets).update(ticketId, {
    ...changes,
    messageCount: db(ticketMessages).count({ ticketId }),
    lastMessage: message.content,
    updatedAt: createdAt,
  })
}
