import { write } from '@/core/api/request'
import { emitAiConversationsCleared } from './ai-conversations-cleared'

/** The conversations of the assistant's other scenes stay. */
export async function clearSupportConversations() {
  await write('/api/v1/ai/conversations', { method: 'DELETE', query: { contextType: 'support' } })
  emitAiConversationsCleared()
}
