import type { AiConversationLog, AiSessionSummary } from '@/console/assistant/assistant-types'
import { ASSISTANT_STAFF } from '@/console/shell/rights'
import { badField, ownOr404 } from '../../core/answer'
import { type Account, accounts } from '../../core/auth'
import { trimmedText } from '../../core/body'
import { isDay } from '../../core/clock'
import type { Granted } from '../../core/guard'
import { pagingOf } from '../../core/paging'
import { pick } from '../../core/pick'
import type { Area } from '../../core/platform'
import type { Db } from '../../core/store'
import { fileTicket } from '../tickets'
import { conversations, forgetOldConversations, messages } from './conversations'
import { seedConversations } from './sample-conversations'

type Asked = Granted & { db: Db; params: Record<string, string> }

const nameOf = ({ realName, nickname }: Account['profile'] = {}) =>
  String(realName || nickname || '')

function userOf(db: Db, accountId: number) {
  const account = db(accounts).get(accountId)
  return { role: account?.role, userName: nameOf(account?.profile) }
}

/** The conversation of a request's path, with what was said. */
function conversationOf({ db, cities, params }: Asked) {
  const conversation = cities.ownOr404(db(conversations).get(Number(params.id)))
  const said = db(messages)
    .list({ conversationId: conversation.id })
    .map((one) => (one.product ? { ...one, content: `[卡片] ${one.product.title}` } : one))
  return { ...conversation, said }
}

const PATH = '/api/v1/admin/ai'

/** The conversations with the assistant, as the staff of their users' city reads them. */
export const aiTranscripts: Area = {
  name: 'support-transcripts',
  routes(api) {
    api.get(`${PATH}/sessions`, ASSISTANT_STAFF, ({ db, now, cities, query }) => {
      forgetOldConversations(db, now)
      const asked = (name: string) => trimmedText(query.get(name)).toLowerCase()
      const keyword = asked('q')
      const role = asked('role')
      const from = asked('dateFrom')
      const to = asked('dateTo')
      if ([from, to].some((day) => day && !isDay(day))) throw badField('日期请按 YYYY-MM-DD 填写')
      const holds = (text: string) => text.toLowerCase().includes(keyword)
      const { list, total } = db(conversations).page({
        where: { city_id: cities.where },
        fits: ({ id, accountId, title, updatedAt }) =>
          title !== '' &&
          updatedAt >= from &&
          (!to || updatedAt.slice(0, 10) <= to) &&
          (!role || userOf(db, accountId).role === role) &&
          (!keyword ||
            holds(userOf(db, accountId).userName) ||
            !!db(messages).find({ conversationId: id }, ({ content }) => holds(content))),
        order: (a, b) => b.updatedAt.localeCompare(a.updatedAt),
        ...pagingOf(query),
      })
      const rows = list.map(
        (one): AiSessionSummary => ({
          ...pick(one, ['scene', 'title', 'updatedAt']),
          ...userOf(db, one.accountId),
          sessionId: one.id,
          lastPreview: one.lastMessage,
          lastRole: db(messages).last({ conversationId: one.id })?.role,
          msgCount: db(messages).count({ conversationId: one.id }),
        }),
      )
      return { list: rows, total }
    })

    api.get(`${PATH}/conversations/:id`, ASSISTANT_STAFF, (call): AiConversationLog => {
      forgetOldConversations(call.db, call.now)
      const { id, title, scene, accountId, said } = conversationOf(call)
      return {
        id,
        title,
        ...userOf(call.db, accountId),
        messages: said.map((one) => ({
          ...pick(one, [
            'id',
            'role',
            'content',
            'createdAt',
            'citations',
            'options',
            'provider',
            'tokensIn',
            'tokensOut',
            'latencyMs',
          ]),
          scene,
        })),
      }
    })

    api.post(
      `${PATH}/conversations/:id/transfer`,
      { ...ASSISTANT_STAFF, action: '会话转人工' },
      (call) => {
        const { db, now, logAs } = call
        forgetOldConversations(db, now)
        const { id, title, accountId, city_id, said } = conversationOf(call)
        const user = ownOr404(db(accounts).get(accountId), () => said.length > 0)
        const lines = said.map(
          ({ role, content }) => `${role === 'user' ? '我' : '客服'}：${content}`,
        )
        const handOff = {
          category: 'consult',
          subject: title,
          content: lines.join('\n').slice(-2000),
          source: 'ai_chat',
          sourceId: id,
        }
        const ticketId = fileTicket(db, user, handOff, now, city_id).id
        logAs(`会话 #${id} → 工单 #${ticketId}`)
        return { ticketId }
      },
    )
  },

  seedsAfter: [
    'support-knowledge',
    'ai-settings',
    'ai-prompts',
    'second-family',
    'caregiver-standing',
    'organisation',
  ],
  seed: seedConversations,
}
