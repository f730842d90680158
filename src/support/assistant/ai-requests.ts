import { queryOptions } from '@tanstack/react-query'
import { path, readList, write } from '@/core/api/request'
import type { AppRole } from '@/core/logins/saved-logins'
import { siteConfig } from '@/domain/home/use-site-watch'
import { supportPhones } from '../support-phones'
import type { AiConversation, AiScene, AiStoredMessage } from './ai-records'
import type { AiChatRoute } from './ai-rules'
import { guideOf } from './answer-stream'

const CONVERSATIONS = '/api/v1/ai/conversations'

export const aiConversations = (contextType: AiScene) =>
  queryOptions({
    queryKey: ['ai-conversations', contextType],
    queryFn: () => readList<AiConversation>(CONVERSATIONS, { at: 'list', query: { contextType } }),
  })

export async function readConversation(id: number) {
  const address = path`${CONVERSATIONS}/${id}`
  const messages = await readList<AiStoredMessage>(address, { at: 'messages' })
  return messages.map(
    ({ id, role, content, product, citations, feedbackResolved, ...guide }): AiStoredMessage => ({
      ...guideOf(guide),
      id: typeof id === 'number' ? id : undefined,
      role: role === 'assistant' ? 'assistant' : 'user',
      content: content ?? '',
      product: product || undefined,
      citations: Array.isArray(citations) ? citations : undefined,
      feedbackResolved: (feedbackResolved ?? null) === null ? null : !!feedbackResolved,
    }),
  )
}

export async function createConversation(contextType: AiScene) {
  type Created = { conversation?: { id?: number } }
  return (await write<Created>(CONVERSATIONS, { body: { contextType } })).conversation?.id
}

export const deleteConversation = (id: number) =>
  write(path`${CONVERSATIONS}/${id}`, { method: 'DELETE' })

export const clearConversations = (contextType: AiScene) =>
  write(CONVERSATIONS, { method: 'DELETE', query: { contextType } })

export const postFeedback = (messageId: number, resolved: boolean) =>
  write('/api/v1/ai/feedback', { body: { messageId, resolved } })

const FOR_CAREGIVERS = [
  '接单需要哪些资质？',
  '服务流程一般是什么？',
  '报酬怎么结算？',
  '培训考试怎么参加？',
]

/** Reads suggestions. They are an offer: a source that fails has none. */
async function textsOf(address: string, most: number, query = {}, at = 'questions') {
  const texts = await readList<unknown>(address, { at, query }).catch((): unknown[] => [])
  const usable = texts.filter((text): text is string => typeof text === 'string' && text !== '')
  return [...new Set(usable)].slice(0, most)
}

const asWishes = (words: string[]) => words.map((word) => `想了解「${word}」`)

export const aiSuggestions = (
  role: AppRole,
  isSignedIn: boolean,
  { scene, contextType, contextId }: AiChatRoute,
) =>
  queryOptions({
    queryKey: ['ai-suggestions', role, isSignedIn, scene, contextType, contextId],
    async queryFn() {
      if (contextId && (contextType === 'mall' || contextType === 'housekeeping')) {
        const ofItem = await textsOf('/api/v1/ai/quick-questions', 4, { contextType, contextId })
        if (ofItem.length > 0) return ofItem
      }
      if (scene === 'housekeeping') {
        return asWishes(await textsOf('/api/v1/support/quick-questions', 8, { scene }))
      }
      const faq = isSignedIn ? await textsOf('/api/v1/ai/faq-questions', 6) : []
      if (faq.length > 0) return faq
      if (role === 'caregiver') return FOR_CAREGIVERS
      return asWishes(await textsOf('/api/v1/search/hot-words', 4, {}, 'hotWords'))
    },
  })

export type Hotline = { phone: string; label: string }

/** The hotlines, read beforehand: they are needed when the network may have gone. */
export const aiHotlines = queryOptions({
  queryKey: ['ai-hotlines'],
  async queryFn({ client }): Promise<Hotline[]> {
    const { city, hq } = await client.fetchQuery(supportPhones())
    const lines = [...city, ...hq].map(({ phone, label }) => ({
      phone,
      label: label || '客服热线',
    }))
    if (lines.length > 0) return lines
    const phone = (await client.fetchQuery(siteConfig())).platformInfo?.supervisePhone?.trim()
    return phone ? [{ phone, label: '平台客服热线' }] : []
  },
})
