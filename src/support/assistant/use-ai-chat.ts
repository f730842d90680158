import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { Keyboard } from 'react-native'
import type { AppRole } from '@/core/logins/saved-logins'
import { useAction } from '@/core/query/use-action'
import { safeToast } from '@/core/toast/toast'
import { useNewest } from '@/core/use-newest'
import { useCityId } from '@/device/city/service-city'
import { useAuth } from '@/session/auth-context'
import { onAiConversationsCleared } from '../ai-conversations-cleared'
import { fileTicket } from '../tickets/ticket-requests'
import type { AiChatMessage, AiProductCard, AiScene, AiStoredMessage } from './ai-records'
import { postFeedback } from './ai-requests'
import { type AiChatRoute, handOffText, lastAsked, outgoing } from './ai-rules'
import { streamAnswer } from './answer-stream'

interface Chat {
  /** The backend's conversation, once there is one. */
  id?: number
  messages: AiChatMessage[]
  /** Whether the last answer has failed. */
  needsFallback?: boolean
  /** What the talk was handed on to people as: their answers come there. */
  ticketId?: number
}

let keys = 0
const keyed = (message: Omit<AiChatMessage, 'key'>) => ({ ...message, key: `m${keys++}` })

type Options = {
  role: AppRole
  scene: AiScene
  route: AiChatRoute
  /** The number by which a guest reaches a person. */
  hotline?: string
}

export type AiChat = ReturnType<typeof useAiChat>

/** Holds the conversation on the screen. One answer runs at a time. */
export function useAiChat({ role, scene, route, hotline }: Options) {
  const { token } = useAuth()
  const cityId = useCityId(role === 'family')
  const [chat, setChat] = useState<Chat>({ messages: [] })
  const [input, setInput] = useState('')
  const running = useRef<AbortController>(null)
  const conversation = useNewest()

  const change = (changes: Partial<Chat>) => setChat((now) => ({ ...now, ...changes }))
  const changeMessages = (changed: (message: AiChatMessage) => AiChatMessage) =>
    setChat((now) => ({ ...now, messages: now.messages.map(changed) }))

  async function sendAiMessage(given: string | AiProductCard = input) {
    const said = typeof given === 'string' ? given.trim() : given
    if (!said || running.current) return
    const abort = new AbortController()
    running.current = abort
    Keyboard.dismiss()

    const question = keyed(
      typeof said === 'string'
        ? { role: 'user', content: said }
        : { role: 'user', content: '', product: said },
    )
    const answer = keyed({ role: 'assistant', content: '', streaming: true })
    const changeAnswer = (changes: (old: AiChatMessage) => Partial<AiChatMessage>) =>
      changeMessages((old) => (old.key === answer.key ? { ...old, ...changes(old) } : old))
    change({ messages: [...chat.messages, question, answer], needsFallback: false })
    setInput('')

    const { contextType, contextId, contextTitle } = route
    const request = {
      role,
      messages: outgoing(chat.messages, said, contextTitle),
      conversationContextType: scene,
      conversationId: chat.id,
      ...(contextType && contextId && { contextType, contextId }),
      ...(cityId && { cityId }),
    }
    const ending = await streamAnswer(request, {
      token,
      abort,
      onConversation: (id) => change({ id }),
      onText: (piece) => changeAnswer(({ content }) => ({ content: content + piece })),
    }).catch(() => undefined)
    if (running.current !== abort) return
    running.current = null
    changeAnswer(() => ({ ...ending, streaming: false, failed: !ending }))
    change({ needsFallback: !ending })
  }

  /** Gives up the running answer, and frees the input. */
  function stop() {
    running.current?.abort()
    running.current = null
    changeMessages((old) => (old.streaming ? { ...old, streaming: false, failed: true } : old))
  }

  /** Puts another conversation in the place of this one: nothing that is under way reaches it. */
  function replace(id?: number, stored?: AiStoredMessage[]) {
    stop()
    conversation.begin()
    setChat({ id, messages: (stored ?? []).map(keyed) })
    if (!stored) setInput('')
  }

  const onCleared = useEffectEvent(() => replace())
  useEffect(() => onAiConversationsCleared(() => onCleared()), [])

  const handOff = useAction(
    async () => {
      const isSameChat = conversation.watch()
      const origin = { source: 'ai_chat', sourceId: chat.id }
      // Whoever has typed something and asks for a person means it for that person.
      const typed = token && input.trim()
      const messages = typed
        ? [...chat.messages, keyed({ role: 'user', content: typed })]
        : chat.messages
      change({ messages })
      if (typed) setInput('')
      const said = handOffText(messages, route.contextTitle)
      const ticket = await fileTicket({ category: 'consult', ...said, ...origin })
      if (isSameChat()) change({ ticketId: ticket.id, needsFallback: false })
    },
    {
      reload: false,
      done: '已转人工，请留意来电',
      failed: token
        ? { otherwise: '转人工失败，请稍后重试' }
        : { title: '登录后可转人工', text: hotline && `也可以直接拨打客服热线 ${hotline}` },
    },
  )

  type Feedback = { id: number; resolved: boolean }
  const feedback = useAction(({ id, resolved }: Feedback) => postFeedback(id, resolved), {
    reload: false,
    done: (_, { resolved }) => (resolved ? '很高兴帮到您' : '已记录，我们会尽快补充答案'),
    failed: { title: '反馈失败，请稍后重试', toast: true },
    onDone: (_, { id, resolved }) =>
      changeMessages((old) => (old.id === id ? { ...old, feedbackResolved: resolved } : old)),
  })

  return {
    ...chat,
    isAnswering: chat.messages.at(-1)?.streaming === true,
    input,
    setInput,
    sendAiMessage,
    stop,
    replace,
    handOff,
    retryLastAiMessage() {
      const last = lastAsked(chat.messages)
      if (last) void sendAiMessage(last.product ?? last.content)
    },
    sendAiFeedback(id: number | undefined, resolved: boolean) {
      if (token && id) void feedback.run({ id, resolved })
      else safeToast('info', '登录后可反馈')
    },
  }
}
