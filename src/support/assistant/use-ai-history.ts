import { useEffect, useState } from 'react'
import { queryClient } from '@/core/query/query-client'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { safeToast } from '@/core/toast/toast'
import { useNewest } from '@/core/use-newest'
import { useAuth } from '@/session/auth-context'
import { emitAiConversationsCleared, onAiConversationsCleared } from '../ai-conversations-cleared'
import { CLEARING } from '../clear-consults'
import type { AiScene } from './ai-records'
import {
  aiConversations,
  clearConversations,
  createConversation,
  deleteConversation,
  readConversation,
} from './ai-requests'
import type { AiChat } from './use-ai-chat'

/** How long the input waits for the focus, in ms: the sheet hands it back when it closes. */
const FOCUS_DELAY = 120

export type AiHistory = ReturnType<typeof useAiHistory>

/** Holds the conversations of a scene. Whatever is done to them first stops the running answer. */
export function useAiHistory(scene: AiScene, chat: AiChat) {
  const { token } = useAuth()
  const [isShown, setShown] = useState(false)
  const [focusCount, setFocusCount] = useState(0)
  const [deletedId, setDeletedId] = useState<number>()
  const conversations = aiConversations(scene)
  const list = useScreenQuery({ ...conversations, enabled: isShown })
  const choice = useNewest()
  useEffect(() => onAiConversationsCleared(() => setShown(false)), [])

  const open = useAction(
    async (id: number) => {
      chat.stop()
      const isWanted = choice.begin()
      const messages = await readConversation(id)
      if (!isWanted()) return
      chat.replace(id, messages)
      setShown(false)
    },
    { reload: false, failed: { title: '加载会话失败', toast: true } },
  )

  const create = useAction(
    async () => {
      const isWanted = choice.begin()
      const id = await createConversation(scene)
      if (!isWanted()) return
      chat.replace(id)
      setShown(false)
      setTimeout(() => setFocusCount((count) => count + 1), FOCUS_DELAY)
    },
    { reload: false, failed: { otherwise: '新建会话失败，请稍后重试' } },
  )

  const remove = useAction(
    async (id: number) => {
      chat.stop()
      await deleteConversation(id)
      queryClient.setQueryData(conversations.queryKey, (all) => all?.filter((one) => one.id !== id))
      setDeletedId(id)
    },
    { perInput: true, failed: { title: '删除失败', toast: true } },
  )
  // Judged when it is gone: another conversation may have been opened meanwhile.
  const isCurrentGone = deletedId !== undefined && deletedId === chat.id
  useEffect(() => {
    if (isCurrentGone) chat.replace()
  })

  const clear = useAction(async () => {
    chat.stop()
    choice.begin()
    await clearConversations(scene)
    queryClient.setQueryData(conversations.queryKey, [])
    emitAiConversationsCleared()
  }, CLEARING)

  return {
    isShown,
    setShown,
    list,
    focusCount,
    isOpening: open.isBusy,
    /** Whether the conversation is being left: what is sent now would belong to it. */
    isChanging: open.isBusy || create.isBusy || clear.isBusy,
    openAiConversation: open.run,
    deleteAiConversation: remove.run,
    clearAiConversations: () => void clear.run(),
    createAiConversation() {
      chat.stop()
      if (token) void create.run()
      else safeToast('info', '登录后可开始新会话')
    },
  }
}
