/** What somebody asked customer service for, as its list shows it. */
export interface SupportTicket {
  id: number
  category: string
  status: string
  subject: string
  lastMessage?: string
  /** Headquarters, or the customer service of a city. */
  handledBy: 'hq' | 'city'
  messageCount: number
  createdAt: string
}
