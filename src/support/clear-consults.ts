import { write } from '@/core/api/request'
import { emitAiConversationsCleared } from './ai-conversations-cleared'

/** Deletes the conversations with customer service. Those of the assistant's other scenes stay. */
export async function clearSupportConversations() {
  await write('/api/v1/ai/conversations', { method: 'DELETE', query: { contextType: 'support' } })
  emitAiConversationsCleared()
}

/** What is asked and told around the clearing, in the menu and in the assistant's history. */
export const CLEARING = {
  confirm: {
    title: '清空我的咨询记录？',
    text: '清空后所有咨询历史将被永久删除且无法恢复。',
    yes: '确认清空',
    danger: true,
  },
  done: '咨询记录已清空',
  failed: { title: '清空失败，请稍后重试', toast: true },
} as const
