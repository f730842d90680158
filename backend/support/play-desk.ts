import type { Scene } from '../core/levers'
import { tell } from '../notices/notices'
import { addTicketMessage, supportTickets, type TicketRecord } from './ticket-record'

const NOTES = {
  process: ['客服已将工单标记为已处理', { status: 'processed' }],
  archive: ['工单已解决并归档', { status: 'resolved' }],
  escalate: ['工单已升级至总部质控', { status: 'escalated', handledBy: 'hq', escalated: true }],
  rule: ['总部质控已作出最终裁定，工单关闭', { status: 'closed', handledBy: 'hq' }],
  reopen: ['工单已重新开启', { status: 'pending', userFeedback: undefined, ruling: undefined }],
} as const satisfies Record<string, [string, Partial<TicketRecord>]>

interface Played {
  /** The newest ticket without it. */
  id?: number
  move: 'reply' | keyof typeof NOTES
  /** The reply, or the ruling. */
  text?: string
}

/** Plays customer service; tells the ticket's new status. */
export function playDesk({ db, now }: Scene, { id, move, text = '' }: Played) {
  const ticket = id === undefined ? db(supportTickets).last() : db(supportTickets).get(id)
  if (!ticket) throw new Error(`No ticket ${id}`)
  const isReply = move === 'reply'
  const [content, changes]: readonly [string, Partial<TicketRecord>] = isReply
    ? [text, ticket.status === 'pending' ? { status: 'processing' } : {}]
    : NOTES[move]
  const message = { sender: isReply ? ticket.handledBy : 'system', content, now } as const
  const notice = { type: 'ticket', title: `工单 #${ticket.id} 有新进展`, content } as const
  tell(db, ticket.userId ?? ticket.caregiverId!, notice, now)
  const ruling = move === 'rule' && { ruling: text }
  return addTicketMessage(db, ticket.id, message, { ...changes, ...ruling }).status
}
