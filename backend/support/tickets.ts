import { Refusal } from '../core/answer'
import { type Account, profileOf } from '../core/auth'
import { textField } from '../core/body'
import { localTime, MINUTE } from '../core/clock'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { serviceAddresses } from '../family/addresses'
import { openedCities } from '../location/cities'
import { cityOf } from '../location/geography'

/** What a family asks customer service for. */
interface SupportTicket extends Row {
  category: 'consult'
  subject: string
  content: string
  status: 'pending'
  /** The city's customer service holds it, or headquarters where there is none. */
  handledBy: 'city' | 'hq'
  cityId: number | null
  cityName: string
  role: 'family'
  userId: number
  userName: string
  userPhone: string
  messageCount: number
  lastMessage: string
  createdAt: string
  updatedAt: string
}

const supportTickets = collection<SupportTicket>('support_tickets', ['userId'])

/** Somebody who got no answer files the same ticket again, but not after this time. */
const REPEAT_MS = MINUTE

export const tickets: Area = {
  name: 'tickets',
  routes(api) {
    api.get('/api/v1/support/tickets', 'family', ({ db, caller }) => ({
      tickets: db(supportTickets).list({ userId: caller.id }).reverse(),
      self: { id: caller.id, role: caller.role },
    }))

    api.post('/api/v1/support/tickets', 'family', ({ db, caller, body, now }) => {
      if (body.category !== 'consult') {
        throw new Refusal(400, 'BAD_CATEGORY', '暂不支持该类工单，请致电客服')
      }
      const subject = textField(body, 'subject').trim().slice(0, 100)
      const content = textField(body, 'content').trim().slice(0, 2000)
      const first = db(supportTickets).find(
        { userId: caller.id, subject, content },
        (ticket) => now - Date.parse(ticket.createdAt) < REPEAT_MS,
      )
      if (first) return { ticket: first }

      const city = cityServing(db, caller)
      const { name, nickname, phone } = profileOf(caller)
      const time = localTime(now)
      const ticket = db(supportTickets).insert({
        category: 'consult',
        subject,
        content,
        status: 'pending',
        handledBy: city ? 'city' : 'hq',
        cityId: city?.id ?? null,
        cityName: city?.name ?? '',
        role: 'family',
        userId: caller.id,
        userName: String(name || nickname || ''),
        userPhone: String(phone ?? ''),
        messageCount: 1,
        lastMessage: content,
        createdAt: time,
        updatedAt: time,
      })
      return { ticket }
    })
  },
}

/** The city of the family's first address. */
function cityServing(db: Db, { id }: Account) {
  const address = db(serviceAddresses).find({ accountId: id })
  return address && db(openedCities).find({ code: cityOf(address.region_code)?.code })
}
