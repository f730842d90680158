import { caregiverNameOf } from '../caregiver/desk/caregiver-rows'
import { certificates } from '../caregiver/qualify/certificates'
import { isWaiting, recordOf } from '../caregiver/record'
import { cityIdOf } from '../caregiver/standing'
import { ownOr404 } from '../core/answer'
import { type Account, accounts } from '../core/auth'
import { localTime } from '../core/clock'
import { ANY_STAFF, type Granted } from '../core/guard'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { among, type Db } from '../core/store'
import { cityNameOf } from '../location/cities'
import { OPEN, supportTickets, type TicketRecord } from '../support/ticket-record'
import {
  BOARDS,
  type Board,
  inboxItems,
  type Marks,
  marked,
  marksOf,
  type News,
  setMark,
  ticketNews,
} from './inbox'

interface Item {
  key: string
  kind: 'notice' | 'ticket' | 'qualification'
  boardKey: Board
  title: string
  summary?: string
  city_id?: number
  orderId?: number
  /** The ticket, or the caregiver of a qualification. */
  sourceId?: number
  at?: number
  isMuted?: boolean
}

const MOST_NOTICES = 200
const LATEST = 20

const boardOf = ({ source = '' }: TicketRecord): Board =>
  source === 'ai_chat' ? 'ai' : source.startsWith('mall') ? 'mall' : 'cs'

const TICKET_WORDS: Partial<Record<Board, string>> = { ai: '转人工', mall: '商城咨询' }

const openTickets = (db: Db) =>
  db(supportTickets)
    .list({ status: among(OPEN) }, ({ hidden }) => !hidden)
    .map((ticket): Item & News => {
      const boardKey = boardOf(ticket)
      const word = ticket.category === 'complaint' ? '投诉' : (TICKET_WORDS[boardKey] ?? '咨询')
      const filer = ticket.userName || ticket.caregiverName
      return {
        ...ticketNews(ticket),
        kind: 'ticket',
        boardKey,
        sourceId: ticket.id,
        title: [word, filer, ticket.subject].filter(Boolean).join(' · '),
        summary: ticket.lastMessage,
        city_id: ticket.cityId ?? undefined,
        at: Date.parse(ticket.updatedAt ?? ticket.createdAt),
        isMuted: ticket.muted,
      }
    })

/** Each certificate that waits, and each application that has none waiting. */
function waitingQualifications(db: Db) {
  const itemOf = (account: Account, key: string, what: string, at?: number): Item & News => ({
    key,
    kind: 'qualification',
    boardKey: 'qualification',
    sourceId: account.id,
    title: `护工资质 · ${what}待审核`,
    summary: `${caregiverNameOf(account) || '护理员'} 提交了${what}`,
    city_id: cityIdOf(db, account.id),
    at: at ?? account.createdAt,
    news: at ?? 0,
  })
  const certs = db(certificates).list({ status: 'pending' })
  const holders = new Set(certs.map(({ accountId }) => accountId))
  return [
    ...certs.flatMap(({ id, accountId, certType, createdAt }) => {
      const holder = db(accounts).get(accountId)
      const at = createdAt ? Date.parse(createdAt) : recordOf(db, accountId).appliedAt
      return holder && !holder.deletedAt ? itemOf(holder, `cert-${id}`, certType, at) : []
    }),
    ...db(accounts)
      .list(
        { role: 'caregiver' },
        (one) => isWaiting(one) && !one.deletedAt && !holders.has(one.id),
      )
      .map((one) => itemOf(one, `applicant-${one.id}`, '入驻申请', recordOf(db, one.id).appliedAt)),
  ]
}

const waitingRecords = (db: Db) => [...openTickets(db), ...waitingQualifications(db)]

const boardsOf = ({ may }: Granted) =>
  (Object.keys(BOARDS) as Board[]).filter((board) => may(BOARDS[board]))

const pathsOf = (board: Board) =>
  ['/admin', '/branch'].flatMap((home) => [
    `${home}/${BOARDS[board].page}`,
    `${home}/message-center`,
  ])

const MARKS = [
  { step: 'read', action: '标记消息已读', field: 'readBy', isSet: true },
  { step: 'archive', action: '归档消息', field: 'archivedBy', isSet: true },
  { step: 'unarchive', action: '恢复消息', field: 'archivedBy', isSet: false },
] as const

export const inbox: Area = {
  name: 'inbox',
  routes(api) {
    api.get('/api/v1/admin/inbox', ANY_STAFF, (call) => {
      const { db, caller, cities, query } = call
      const boards = boardsOf(call)
      const asked = boards.filter((board) => board === (query.get('boardKey') || board))
      const on = (some: Board[]) => ({ boardKey: among(some), city_id: cities.where }) as const
      const wants = (name: string) => query.get(name) === '1'
      const isRead = ({ readBy }: Marks) => readBy.includes(caller.id)
      const isArchived = ({ archivedBy }: Marks) => archivedBy.includes(caller.id)
      const fits = (item: Marks) =>
        isArchived(item) === wants('archived') && !(wants('unreadOnly') && isRead(item))
      const unreadFirst = (a: Marks, b: Marks) => +isRead(a) - +isRead(b)

      const records = waitingRecords(db)
        .filter(({ city_id }) => cities.has(city_id))
        .map((item) => ({ ...item, ...marksOf(db, item) }))
      const recordsOn = (some: Board[]) => records.filter(({ boardKey }) => some.includes(boardKey))
      const count = (some: Board[], counts: (item: Item & Marks) => boolean) =>
        db(inboxItems).count(on(some), counts) + recordsOn(some).filter(counts).length
      const unreadOn = (board: Board) =>
        count([board], (item) => !isRead(item) && !isArchived(item) && !item.isMuted)

      // Of too many notices the read ones are left out first.
      const notices = db(inboxItems).page({
        where: on(asked),
        fits,
        order: (a, b) => unreadFirst(a, b) || b.at - a.at,
        limit: MOST_NOTICES,
      }).list
      const items: (Item & Marks)[] = [...notices, ...recordsOn(asked).filter(fits).reverse()]
      items.sort((a, b) => (wants('unreadFirst') && unreadFirst(a, b)) || (b.at ?? 0) - (a.at ?? 0))
      const limit = Math.max(0, Number(query.get('limit'))) || undefined
      return {
        items: items.slice(0, limit).map((item) => ({
          ...pick(item, ['kind', 'boardKey', 'title', 'summary', 'orderId', 'sourceId']),
          id: item.key,
          read: isRead(item),
          createdAt: item.at && localTime(item.at),
          cityName: cityNameOf(db, item.city_id) ?? '',
        })),
        archivedCount: count(asked, isArchived),
        counts: Object.fromEntries(boards.map((board) => [board, unreadOn(board)])),
        badgeMap: Object.fromEntries(boards.map((board) => [board, pathsOf(board)])),
      }
    })

    api.get('/api/v1/admin/notifications', ANY_STAFF, (call) => {
      const { db, caller, cities } = call
      const boards = boardsOf(call)
      const isKept = ({ archivedBy }: Marks) => !archivedBy.includes(caller.id)
      const newestFirst = (a: Item, b: Item) => (b.at ?? 0) - (a.at ?? 0)
      const notices = db(inboxItems).page({
        where: { boardKey: among(boards), city_id: cities.where },
        fits: isKept,
        order: newestFirst,
        limit: LATEST,
      }).list
      const records = waitingRecords(db).filter(
        (item) =>
          boards.includes(item.boardKey) && cities.has(item.city_id) && isKept(marksOf(db, item)),
      )
      const items: Item[] = [...notices, ...records.reverse()]
      return items
        .sort(newestFirst)
        .slice(0, LATEST)
        .map(({ key, title, summary, at, orderId }) => ({
          id: key,
          content: [title, summary].filter(Boolean).join(' · '),
          created_at: at ? localTime(at) : null,
          order_id: orderId ?? null,
        }))
    })

    for (const { step, action, field, isSet } of MARKS) {
      const rights =
        step === 'read'
          ? ({ whileInspecting: true } as const)
          : { unlessWithdrawn: ['message.publish'] }
      api.post(`/api/v1/admin/inbox/${step}`, { ...ANY_STAFF, ...rights, action }, (call) => {
        const { db, caller, cities, body, may, logAs } = call
        const key = String(body.messageId)
        const item = ownOr404(
          db(inboxItems).find({ key }) ?? waitingRecords(db).find((one) => one.key === key),
          ({ boardKey, city_id }) => may(BOARDS[boardKey]) && cities.reaches(city_id),
        )
        if ('news' in item) setMark(call, item, field, isSet)
        else db(inboxItems).update(item.id, { [field]: marked(item[field], caller, isSet) })
        logAs(item.title)
        return { ok: true }
      })
    }
  },
}
