import type { CallSide } from '@/support/calls/call-record'
import type { OrderChatThread } from '@/support/order-chat/order-chat-thread'
import { shownNameOf } from '../caregiver/care-workers'
import { ownOr404, Refusal } from '../core/answer'
import { type Account, accounts } from '../core/auth'
import { requiredText } from '../core/body'
import { localTime, MINUTE } from '../core/clock'
import type { Where } from '../core/indexes'
import { maskedPhone } from '../core/masks'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { ANY, among, collection, type Db, type Row } from '../core/store'
import { tell, untell } from '../notices/notices'
import { isHospitals, type OrderRecord, serviceOrders } from '../orders/order-record'
import { acceptedCaregiverId, isVisitUnderWay, partyNames } from './call-parties'
import { callBlock } from './voice-service'

interface Message extends Row {
  orderId: number
  sender_role: CallSide
  content: string
  created_at: string
  /** Who had the order when it was written. What was written to nobody is for who first opens it. */
  caregiverId?: number
  /** Set until the other side has opened the thread. */
  unread?: true
}

const orderMessages = collection<Message>('order_messages', ['orderId'])

const PATHS = {
  family: '/api/v1/orders/:id/messages',
  caregiver: '/api/v1/caregiver/orders/:id/messages',
}

export const addOrderMessage = (
  db: Db,
  order: OrderRecord,
  { side, content, now }: { side: CallSide; content: string; now: number },
) =>
  db(orderMessages).insert({
    orderId: order.id,
    caregiverId: acceptedCaregiverId(order),
    sender_role: side,
    content,
    created_at: localTime(now),
    unread: true,
  })

function unreadBy(db: Db, order: OrderRecord, side: CallSide) {
  const present = acceptedCaregiverId(order)
  if (present === undefined) return []
  return db(orderMessages).list(
    { orderId: order.id, caregiverId: among([present, undefined]), unread: true },
    ({ sender_role }) => sender_role !== side,
  )
}

/** Whether the family has written to a caregiver who has the order no more: the next one reads none of it. */
export const hasWrittenToFormer = (db: Db, { id, caregiver_id }: OrderRecord) =>
  db(orderMessages).find(
    { orderId: id, sender_role: 'family' },
    (one) => one.caregiverId !== undefined && one.caregiverId !== caregiver_id,
  ) !== undefined

/** How many messages of the other side wait for this one, while it can still answer. */
export const unreadCount = (db: Db, order: OrderRecord, side: CallSide) =>
  isVisitUnderWay(order) ? unreadBy(db, order, side).length : 0

/** Tells a family of its caregiver's newest message, in place of the one before. */
function announce(db: Db, order: OrderRecord, text: string, now: number) {
  untell(db, order.accountId, ({ chat_id }) => chat_id === order.id)
  const content = `${partyNames(db, order).caregiver}：${text}`
  const about = { order_id: order.id, chat_id: order.id }
  tell(db, order.accountId, { type: 'order', title: '护理员给您留言', content, ...about }, now)
}

/** One thread for each order, between its family and whoever has accepted it. */
export const orderChat: Area = {
  name: 'order-chat',
  routes(api) {
    for (const side of ['family', 'caregiver'] as const) {
      api.get(PATHS[side], side, ({ db, caller, params }): OrderChatThread => {
        const { order, isParty, closed } = chatOf(db, caller, params.id)
        for (const { id } of isParty ? unreadBy(db, order, side) : []) {
          const caregiverId = acceptedCaregiverId(order)
          db(orderMessages).update(id, { unread: undefined, caregiverId })
        }
        untell(db, caller.id, ({ chat_id }) => chat_id === order.id)
        // What was written to another caregiver is none of hers.
        const caregiverId =
          side === 'family' ? ANY : isParty ? among([caller.id, undefined]) : caller.id
        return {
          messages: messagesOf(db, { orderId: order.id, caregiverId }),
          peer: isParty ? peerOf(db, order, side) : undefined,
          closed,
          trtc: closed ? { canCall: false, reason: 'closed' } : callBlock(db, order),
        }
      })

      api.post(PATHS[side], side, ({ db, caller, params, body, now }) => {
        const { order, closed } = chatOf(db, caller, params.id)
        if (isHospitals(order)) {
          throw new Refusal(409, 'CHAT_CLOSED', '本单由医院医护人员服务，如需沟通请联系客服')
        }
        if (closed) throw new Refusal(409, 'CHAT_CLOSED', '订单已结束，联系通道已关闭')
        const content = requiredText(body.content, 500, '消息', '消息不能为空')
        if (side === 'caregiver') announce(db, order, content, now)
        return { id: addOrderMessage(db, order, { side, content, now }).id }
      })
    }
  },

  seedsAfter: ['orders'],
  seed(db) {
    const order = db(serviceOrders).last({ status: 'completed' })
    if (!order?.arrived_at) return
    const arrival = Date.parse(order.arrived_at)
    for (const [side, minutes, content] of [
      ['caregiver', 40, '您好，我已经出发了，大约半小时后到。'],
      ['family', 37, '好的，辛苦您。我爸耳朵不太好，敲门请大声一点。'],
      ['caregiver', 2, '我到楼下了，这就上来。'],
    ] as const) {
      addOrderMessage(db, order, { side, content, now: arrival - minutes * MINUTE })
    }
  },
}

/** Messages in their order, each with the name of its caregiver: the order may have changed hands. */
export const messagesOf = (db: Db, where: Pick<Where<Message>, 'orderId' | 'caregiverId'>) =>
  db(orderMessages)
    .list(where)
    .map((message) => {
      const caregiver = db(accounts).get(message.caregiverId ?? 0)
      const name = caregiver && shownNameOf(caregiver)
      const isHers = message.sender_role === 'caregiver'
      return {
        ...pick(message, ['id', 'sender_role', 'content', 'created_at']),
        sender_name: isHers ? name : undefined,
        reader_name: isHers ? undefined : name,
      }
    })

/**
 * The messages that the caller reads. A caregiver who has lost the order keeps those of her time,
 * and gets nothing new.
 */
function chatOf(db: Db, caller: Account, id: unknown) {
  const holds = (order: OrderRecord) =>
    [order.accountId, acceptedCaregiverId(order)].includes(caller.id)
  const order = ownOr404(
    db(serviceOrders).get(Number(id)),
    (one) => holds(one) || db(orderMessages).count({ orderId: one.id, caregiverId: caller.id }) > 0,
  )
  const isParty = holds(order)
  return { order, isParty, closed: !isParty || !isVisitUnderWay(order) }
}

function peerOf(db: Db, order: OrderRecord, side: CallSide) {
  const id = side === 'family' ? acceptedCaregiverId(order) : order.accountId
  if (id === undefined) return undefined
  const name = partyNames(db, order)[side === 'family' ? 'caregiver' : 'family']
  return { name, phone: maskedPhone(db(accounts).get(id)?.phone) }
}
