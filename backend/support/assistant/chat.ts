import type { AiProductCard } from '@/support/assistant/ai-records'
import { Refusal } from '../../core/answer'
import { type Fields, limitedText, trimmedText } from '../../core/body'
import type { Scene } from '../../core/levers'
import type { Area } from '../../core/platform'
import { collection, type Row } from '../../core/store'
import { openedCities } from '../../location/cities'
import { aiSettingsOf } from './ai-settings'
import { answerQuestion } from './answering'
import { beginConversation, ownConversation, sceneOf } from './conversations'
import { EventStream, type StreamEvent } from './event-stream'
import { isOf, knownNow } from './facts'

/** No text at all, an "error" event, and a connection that breaks or stalls in mid-answer. */
type Mishap = 'silence' | 'error' | 'break' | 'stall'

const mishaps = collection<Row & { mishap: Mishap }>('ai_mishaps')

/** Lets the next answer of the assistant go wrong. */
export function spoilAnswer({ db }: Scene, mishap: Mishap) {
  db(mishaps).insert({ mishap })
}

export const aiChat: Area = {
  name: 'ai-chat',
  routes(api) {
    api.get('/api/v1/ai/quick-questions', 'public', ({ db, now, query }) => {
      const about = { type: query.get('contextType'), id: query.get('contextId') }
      const { title } = knownNow({ db, now }).find(isOf(about)) ?? {}
      return { questions: title ? [`${title}包含什么？`, `${title}多少钱？`] : [] }
    })

    api.post('/api/v1/ai/chat', 'public', ({ db, caller, body, now }) => {
      const { enabled, lockedKey } = aiSettingsOf(db)
      if (!enabled) throw new Refusal(503, 'AI_DISABLED', '智能客服已停用')
      if (!lockedKey) throw new Refusal(503, 'AI_NOT_CONFIGURED', '智能客服尚未配置')
      const { question, product } = questionOf(body)
      // One that has expired or was deleted goes on as a new one.
      const conversation =
        ownConversation(db, caller, body.conversationId) ??
        (caller && beginConversation(db, caller, body.conversationContextType, now))
      const conversationId = conversation?.id
      const about = product
        ? { type: product.sourceType, id: product.itemId }
        : { type: body.contextType, id: body.contextId }
      const planned = db(mishaps).find()
      const { reply, messageId } = answerQuestion(
        { db, now },
        {
          caller,
          conversationId,
          question,
          product,
          about,
          cityId: db(openedCities).get(Number(body.cityId))?.id,
          side: body.role === 'caregiver' ? 'caregiver' : 'family',
          scene: conversation?.scene ?? sceneOf(body.conversationContextType),
          fails: !!planned,
        },
      )
      const { content, citations, ...guide } = reply
      const meta: StreamEvent = ['meta', { conversationId, references: citations }]
      const deltas = (content.match(/.{1,4}/gsu) ?? []).map((text): StreamEvent => ['delta', text])

      if (planned) {
        db(mishaps).remove(planned.id)
        return spoilt(planned.mishap, meta, deltas)
      }
      const message: StreamEvent[] = messageId ? [['message', { id: messageId }]] : []
      return new EventStream([meta, ...deltas, ['guide', guide], ...message, ['done', {}]])
    })
  },
}

function spoilt(mishap: Mishap, meta: StreamEvent, deltas: StreamEvent[]) {
  if (mishap === 'silence') return new EventStream([meta], 'stall')
  if (mishap === 'error') return new EventStream([meta, ['error', { error: '模型暂时不可用' }]])
  return new EventStream([meta, ...deltas.slice(0, deltas.length / 2)], mishap)
}

/** The newest message, without the line in which the app says what the user is looking at. */
function questionOf({ messages }: Fields) {
  const last: Fields = (Array.isArray(messages) && messages.at(-1)) || {}
  const product = cardOf(last.product)
  const text = limitedText(last.content, 4000, '问题').replace(/^我正在看「.*」。\n/, '')
  const question = product?.title ?? text
  if (last.role !== 'user' || !question) throw new Refusal(400, 'NO_QUESTION', '请输入你的问题')
  return { question, product }
}

function cardOf(given: unknown): AiProductCard | undefined {
  if (typeof given !== 'object' || given === null) return undefined
  const card = given as Fields
  const text = (name: string) => trimmedText(String(card[name] ?? '')).slice(0, 500)
  return {
    type: card.type === 'service' ? 'service' : 'product',
    sourceType: text('sourceType') || undefined,
    itemId: text('itemId'),
    title: text('title'),
    price: text('price') || undefined,
    coverUrl: text('coverUrl') || undefined,
  }
}
