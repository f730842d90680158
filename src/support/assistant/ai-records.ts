const AI_CONVERSATION_CONTEXT_TYPES = [
  'support',
  'order',
  'mall',
  'service',
  'chat',
  'general',
] as const

/** Where a conversation was begun: they are kept apart by that. */
export type AiScene = (typeof AI_CONVERSATION_CONTEXT_TYPES)[number]

export const DEFAULT_AI_CONVERSATION_CONTEXT_TYPE: AiScene = 'chat'

export const normalizeAiConversationContextType = (value: unknown): AiScene =>
  AI_CONVERSATION_CONTEXT_TYPES.find((scene) => scene === String(value ?? '').trim()) ?? 'general'

/** Something on offer, sent in place of a text. */
export interface AiProductCard {
  type: 'product' | 'service'
  sourceType?: string
  itemId: string | number
  title: string
  price?: string | number
  coverUrl?: string
}

export interface AiRecommendation {
  title: string
  reason?: string
  price?: string | number
  unit?: string
  /** Where the recommendation leads: a path of the app, perhaps with a query. */
  url: string
  sourceType?: string
  sourceId?: string | number
}

/** What is offered under an answer. */
export interface AiGuide {
  followups: string[]
  options: string[]
  recommendations: AiRecommendation[]
}

/** A message as the backend keeps it. */
export interface AiStoredMessage extends Partial<AiGuide> {
  id?: number
  role: 'user' | 'assistant'
  content: string
  product?: AiProductCard
  citations?: { title: string }[]
  feedbackResolved?: boolean | null
}

export interface AiChatMessage extends AiStoredMessage {
  key: string
  streaming?: boolean
  failed?: boolean
}

export interface AiChatRequest {
  role: 'family' | 'caregiver'
  /** The whole chat, the new question last. */
  messages: Pick<AiStoredMessage, 'role' | 'content' | 'product'>[]
  conversationContextType: AiScene
  conversationId?: number
  /** What the user is looking at. */
  contextType?: string
  contextId?: string | number
  /** The city whose offers the app shows. */
  cityId?: number
}

export interface AiConversation {
  id: number
  title: string
  lastMessage: string
  updatedAt?: string
}
