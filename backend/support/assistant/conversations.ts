import type { LoggedMessage } from '@/console/assistant/assistant-types'
import type { AiConversation, AiScene, AiStoredMessage } from '@/support/assistant/ai-records'
import { ownOr404 } from '../../core/answer'
import type { Account } from '../../core/auth'
import { switchField, trimmedText } from '../../core/body'
import { DAY, localTime, MINUTE } from '../../core/clock'
import { pick } from '../../core/pick'
import type { Area } from '../../core/platform'
import { collection, type Db, type Row } from '../../core/store'
import { PARTIES } from '../call-parties'
import { supportTickets } from '../ticket-record'
import { aiSettingsOf } from './ai-settings'
import type { AppAudience } from './knowledge'
import { keepUnanswered } from './unanswered'

interface Conversation extends Row {
  accountId: number
  title: string
  lastMessage: string
  updatedAt: string
  scene: AiScene
  /** The city that served its user at the last question. */
  city_id?: number
  /**
   * Set when its user has deleted the conversation: only the desk, to which it was handed over,
   * still reads it.
   */
  isDeleted?: true
}

/** An answer also says what it cost. */
type Said = AiStoredMessage &
  Pick<LoggedMessage, 'provider' | 'tokensIn' | 'tokensOut' | 'latencyMs'>

interface Message extends Row, Omit<Said, 'id'> {
  conversationId: number
  createdAt: string
}

export const conversations = collection<Conversation>('ai_conversations', [
  ['accountId', 'scene'],
  'city_id',
])
export const messages = collection<Message>('ai_messages', ['conversationId'])
const sweeps = collection<Row & { before: number }>('ai_retention_sweeps')

const PATH = '/api/v1/ai/conversations'
const SCENES: AiScene[] = ['support', 'order', 'mall', 'service', 'chat']

export const sceneOf = (value: unknown) =>
  SCENES.find((one) => one === trimmedText(value)) ?? 'general'

export function ownConversation(db: Db, caller: Account | undefined, id: unknown) {
  const conversation = db(conversations).get(Number(id))
  const isOwn = caller && conversation?.accountId === caller.id && !conversation.isDeleted
  return isOwn ? conversation : undefined
}

/** The caller's own conversation, or 404: a stranger's is as good as none. */
const ownConversationOr404 = (db: Db, caller: Account | undefined, id: unknown) =>
  ownOr404(ownConversation(db, caller, id), () => true)

export const beginConversation = (db: Db, caller: Account, scene: unknown, now: number) =>
  db(conversations).insert({
    accountId: caller.id,
    scene: sceneOf(scene),
    title: '',
    lastMessage: '',
    updatedAt: localTime(now),
  })

/** Adds a message to a conversation, which has its first words for a name. */
export function addMessage(db: Db, conversationId: number, said: Said, now: number) {
  const words = said.product?.title ?? said.content
  db(conversations).update(conversationId, {
    title: db(conversations).get(conversationId)?.title || words.slice(0, 30),
    lastMessage: words.slice(0, 100),
    updatedAt: localTime(now),
  })
  return db(messages).insert({ ...said, conversationId, createdAt: localTime(now) })
}

function remove(db: Db, conversationId: number) {
  for (const { id } of db(messages).list({ conversationId })) db(messages).remove(id)
  db(conversations).remove(conversationId)
}

/** Deletes a conversation for its user. A ticket that was made of it still leads staff to it. */
function removeForUser(db: Db, { id }: Conversation, caller: Pick<Account, 'id' | 'role'>) {
  const filer = caller.role === 'caregiver' ? { caregiverId: caller.id } : { userId: caller.id }
  const isHandedOver = db(supportTickets).find(
    filer,
    ({ source, sourceId }) => source === 'ai_chat' && Number(sourceId) === id,
  )
  if (isHandedOver) db(conversations).update(id, { isDeleted: true })
  else remove(db, id)
}

/** Deletes all that an account has said to the assistant. */
export function forgetConversationsOf(db: Db, account: Pick<Account, 'id' | 'role'>) {
  for (const one of db(conversations).list({ accountId: account.id })) {
    removeForUser(db, one, account)
  }
}

/**
 * Removes what was kept long enough: whoever reads conversations calls it first. It looks through
 * them once a minute at most.
 */
export function forgetOldConversations(db: Db, now: number) {
  const { retentionDays } = aiSettingsOf(db)
  const before = now - retentionDays * DAY
  if (!retentionDays || Math.abs(before - (db(sweeps).get(1)?.before ?? 0)) < MINUTE) return
  db(sweeps).put({ id: 1, before })
  const expired = db(conversations).list(({ updatedAt }) => Date.parse(updatedAt) < before)
  for (const { id } of expired) remove(db, id)
}

/** What was said with the assistant, by scene. Of guests nothing is kept. */
export const aiConversations: Area = {
  name: 'ai-conversations',
  routes(api) {
    api.get(PATH, 'public', ({ db, caller, query, now }): { list: AiConversation[] } => {
      if (!caller) return { list: [] }
      forgetOldConversations(db, now)
      const { list } = db(conversations).page({
        where: { accountId: caller.id, scene: sceneOf(query.get('contextType')) },
        fits: ({ title, isDeleted }) => title !== '' && !isDeleted,
        order: (a, b) => b.updatedAt.localeCompare(a.updatedAt),
        limit: 100,
      })
      return { list: list.map((one) => pick(one, ['id', 'title', 'lastMessage', 'updatedAt'])) }
    })

    api.post(PATH, PARTIES, ({ db, caller, body, now }) => ({
      conversation: { id: beginConversation(db, caller, body.contextType, now).id },
    }))

    api.delete(PATH, 'public', ({ db, caller, query }) => {
      const scene = sceneOf(query.get('contextType'))
      if (!caller) return { ok: true }
      for (const one of db(conversations).list({ accountId: caller.id, scene })) {
        removeForUser(db, one, caller)
      }
      return { ok: true }
    })

    api.get(`${PATH}/:id`, PARTIES, ({ db, caller, params, now }) => {
      forgetOldConversations(db, now)
      const conversationId = ownConversationOr404(db, caller, params.id).id
      const said = db(messages)
        .list({ conversationId })
        .map(
          (message): AiStoredMessage =>
            pick(message, [
              'id',
              'role',
              'content',
              'product',
              'citations',
              'feedbackResolved',
              'followups',
              'options',
              'recommendations',
            ]),
        )
      return { messages: said }
    })

    api.delete(`${PATH}/:id`, PARTIES, ({ db, caller, params }) => {
      removeForUser(db, ownConversationOr404(db, caller, params.id), caller)
      return { ok: true }
    })

    api.post('/api/v1/ai/feedback', PARTIES, ({ db, caller, body, now }) => {
      const answer = ownOr404(
        db(messages).get(Number(body.messageId)),
        (one) => one.role === 'assistant' && !!ownConversation(db, caller, one.conversationId),
      )
      const resolved = switchField(body.resolved, '请选择是否已解决')
      db(messages).update(answer.id, { feedbackResolved: resolved })
      const question = db(messages).last(
        { conversationId: answer.conversationId, role: 'user' },
        ({ id }) => id < answer.id,
      )
      if (question && !resolved && answer.feedbackResolved !== false) {
        const asked = question.product?.title ?? question.content
        const cityId = db(conversations).get(answer.conversationId)?.city_id
        keepUnanswered(
          { db, now },
          asked,
          'unsatisfied',
          caller.role as AppAudience,
          cityId,
          answer.citations,
        )
      }
      return { ok: true }
    })
  },
}
