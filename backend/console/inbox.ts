import { own } from '../core/answer'
import { localTime } from '../core/clock'
import { ANY_STAFF, type Granted } from '../core/guard'
import type { Scene } from '../core/levers'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { among, collection, type Db, type Row } from '../core/store'
import { cityNameOf } from '../location/cities'

/** The page on which a board's items are worked, and the codes that open it. */
const BOARDS = {
  order: { page: 'orders', codes: ['order.view', 'order.dispatch'] },
  review: { page: 'reviews', codes: ['review.view'] },
  qualification: { page: 'review', codes: ['review.approve'] },
  call: { page: 'call-recordings', codes: ['order.view', 'qc.view', 'quality.view'] },
  cs: { page: 'support', codes: ['cs.chat'] },
  ai: { page: 'ai-workbench', codes: ['cs.chat', 'staff.view'] },
  mall: { page: 'mall', codes: ['mall.view', 'mall.edit', 'mall.city_price'] },
  content: { page: 'ads', codes: ['content.publish'] },
  marketing: { page: 'home-blocks', codes: ['content.publish'] },
}

type Board = keyof typeof BOARDS

interface Message {
  /** Of an item that stands for a record: "ticket-12", "cert-3". */
  key?: string
  kind: 'notice' | 'ticket' | 'qualification'
  boardKey: Board
  title: string
  summary?: string
  city_id?: number
  orderId?: number
  /** The ticket, or the caregiver of a qualification. */
  sourceId?: number
}

interface InboxItem extends Row, Message {
  key: string
  at: number
  /** The accounts that have done so. */
  readBy: number[]
  archivedBy: number[]
  /** Listed, but counted in no badge. */
  isMuted?: boolean
}

const inboxItems = collection<InboxItem>('inbox_items', [
  'key',
  ['boardKey', 'city_id'],
  'boardKey',
])

const MOST_ITEMS = 200

/** Tells the staff of a city and of headquarters. An item under the same key gives way to it. */
export function leaveInInbox({ db, now }: Scene, message: Message) {
  const old = message.key === undefined ? undefined : db(inboxItems).find({ key: message.key })
  if (old) db(inboxItems).remove(old.id)
  const fresh = { at: now, readBy: [], archivedBy: [], isMuted: old?.isMuted }
  const { id } = db(inboxItems).insert({ ...message, ...fresh, key: message.key ?? '' })
  if (!message.key) db(inboxItems).update(id, { key: `notice-${id}` })
}

const boardsOf = ({ may }: Granted) =>
  (Object.keys(BOARDS) as Board[]).filter((board) => may(BOARDS[board]))

const ownItem = (call: Granted & { db: Db }, key: string) =>
  own(
    call.db(inboxItems).find({ key }),
    ({ boardKey, city_id }) => call.may(BOARDS[boardKey]) && call.cities.reaches(city_id),
  )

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
      const isRead = ({ readBy }: InboxItem) => readBy.includes(caller.id)
      const isArchived = ({ archivedBy }: InboxItem) => archivedBy.includes(caller.id)
      const wants = (name: string) => query.get(name) === '1'
      const unreadOn = (board: Board) =>
        db(inboxItems).count(on([board]), (one) => !isRead(one) && !isArchived(one) && !one.isMuted)

      const { list } = db(inboxItems).page({
        where: on(asked),
        fits: (item) =>
          isArchived(item) === wants('archived') && !(wants('unreadOnly') && isRead(item)),
        order: (a, b) => (wants('unreadFirst') && +isRead(a) - +isRead(b)) || b.at - a.at,
        limit: Math.min(Math.max(0, Number(query.get('limit'))) || MOST_ITEMS, MOST_ITEMS),
      })
      return {
        items: list.map((item) => ({
          ...pick(item, ['kind', 'boardKey', 'title', 'summary', 'orderId', 'sourceId']),
          id: item.key,
          read: isRead(item),
          createdAt: localTime(item.at),
          cityName: cityNameOf(db, item.city_id) ?? '',
        })),
        archivedCount: db(inboxItems).count(on(asked), isArchived),
        counts: Object.fromEntries(boards.map((board) => [board, unreadOn(board)])),
        badgeMap: Object.fromEntries(boards.map((board) => [board, pathsOf(board)])),
      }
    })

    for (const { step, action, field, isSet } of MARKS) {
      const whileInspecting = step === 'read' || undefined
      api.post(`/api/v1/admin/inbox/${step}`, { ...ANY_STAFF, action, whileInspecting }, (call) => {
        const { db, caller, body, note } = call
        const item = ownItem(call, String(body.messageId))
        const others = item[field].filter((id) => id !== caller.id)
        db(inboxItems).update(item.id, { [field]: isSet ? [...others, caller.id] : others })
        note(item.title)
        return { ok: true }
      })
    }

    api.post(
      '/api/v1/admin/support/tickets/:id/mute',
      { codes: ['cs.chat'], action: '工单静音' },
      (call) => {
        const { id } = ownItem(call, `ticket-${call.params.id}`)
        call.db(inboxItems).update(id, { isMuted: call.body.muted === true })
        return { ok: true }
      },
    )
  },
}
