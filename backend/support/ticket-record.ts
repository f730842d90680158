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
  /** Listed in the inbox, but counted in no badge. */
  muted?: boolean
  pinned?: boolean
  hidden?: boolean
  /** How often it has called for attention: each time it is unread again, for everybody. */
  news?: number
}

interface MessageRecord extends Row, Omit<SupportTicketMessage, 'id'> {
  ticketId: number
  sender: 'user' | 'city' | 'hq' | 'system'
}

export const supportTickets = collection<TicketRecord>('support_tickets', [
  'userId',
  'caregiverId',
  'status',
])
export const ticketMessages = collection<MessageRecord>('ticket_messages', ['ticketId'])

export const OPEN = ['pending', 'processing', 'escalated', 'processed'] as const
export const ARCHIVED = ['resolved', 'closed'] as const

export const withNews = ({ news = 0 }: TicketRecord) => ({ news: news + 1, hidden: undefined })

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
