import { queryOptions } from '@tanstack/react-query'
import { NoAnswer } from '@/core/api/api'
import { create, path, read, write } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'
import { chosenAddress } from '@/device/city/service-city'
import { normalizeTicket, type SupportTicket, type TicketThread } from '../support-ticket'
import { ownTickets, type TicketList, type TicketScope } from './ticket-rules'

const TICKETS = '/api/v1/support/tickets'

export const ticketList = (scope: TicketScope) =>
  queryOptions({
    queryKey: ['support-tickets', scope],
    queryFn: async () => ownTickets(await read<TicketList>(TICKETS, { query: { scope } })),
  })

export async function readThread(id: number): Promise<TicketThread> {
  const { ticket, messages } = await read<TicketThread>(path`${TICKETS}/${id}`, {
    needs: 'ticket',
  })
  return { ticket: normalizeTicket(ticket), messages: safeArray(messages) }
}

export const ticketThread = (id: number) =>
  queryOptions({ queryKey: ['support-ticket', id], queryFn: () => readThread(id) })

export interface NewTicket {
  category: 'consult' | 'complaint'
  subject: string
  content: string
  orderId?: number
  source?: string
  sourceId?: string | number
}

/** Files a ticket. It is sent once: the user decides whether to try again. */
export async function fileTicket(ticket: NewTicket): Promise<SupportTicket> {
  const body = { ...ticket, addressId: await chosenAddress() }
  const answer = await create<SupportTicket>(TICKETS, { body, noRetry: true })
  const filed = normalizeTicket(answer)
  if (!filed.id) throw new NoAnswer()
  return { ...filed, handledBy: answer.handledBy ?? filed.handledBy }
}

export const replyToTicket = (id: number, content: string) =>
  write(path`${TICKETS}/${id}/messages`, { body: { content } })

export const sendTicketFeedback = (id: number, resolved: boolean) =>
  write(path`${TICKETS}/${id}/feedback`, { body: { resolved } })
