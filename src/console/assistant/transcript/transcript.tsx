import { useEffect, useEffectEvent, useRef } from 'react'
import { View } from 'react-native'
import { type Action, EmptyState, Inline, Line, useReveal } from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { aiTranscript, transferConversation } from '../assistant-requests'
import type { Citation, LoggedMessage } from '../assistant-types'
import { formatTime, providerLabel, sceneLabel } from '../labels'

/** A conversation with its heading and its hand-off, for the page and for the branch's drawer. */
export function useTranscript(sessionId: number | string) {
  const query = useScreenQuery(aiTranscript(sessionId))
  const transfer = useAction(transferConversation, {
    done: ({ ticketId }) => ({
      title: '已转人工',
      text: `已生成工单 #${ticketId}（来源：智能客服），可在客服中心跟进。`,
    }),
    failed: '转人工失败',
    reload: false,
  })
  const log = query.data
  if (!log) return { query, title: '会话记录' }
  const isFamily = log.role === 'family'
  const handOff: Action = {
    label: '一键转人工',
    busyLabel: '转人工中…',
    kind: 'primary',
    icon: 'headset',
    busy: transfer.isBusy,
    onPress: () => transfer.run(log.id),
  }
  return {
    query,
    title: log.userName || log.title || (isFamily ? '家属用户' : '护理员'),
    subtitle: `${isFamily ? '家属端' : '护理端'} · 会话 #${log.id}`,
    handOff,
  }
}

const SCROLL_AFTER_MS = 80

export function Transcript({ messages }: { messages?: LoggedMessage[] }) {
  const end = useRef<View>(null)
  const reveal = useReveal()
  const showEnd = useEffectEvent(() => reveal(end.current))
  useEffect(() => {
    const timer = setTimeout(() => showEnd(), SCROLL_AFTER_MS)
    return () => clearTimeout(timer)
  }, [])

  if (!messages?.length) return <EmptyState title="暂无消息记录" />
  return (
    <View className="w-full max-w-220 gap-4 self-center">
      {messages.map((message) => (
        <Message key={message.id} {...message} />
      ))}
      <View ref={end} collapsable={false} />
    </View>
  )
}

function Message(message: LoggedMessage) {
  const { role, content, createdAt } = message
  if (role === 'system') {
    return (
      <View className="items-center">
        <Line quiet>{content}</Line>
      </View>
    )
  }
  const isUser = role === 'user'
  return (
    <View
      className={`max-w-[85%] gap-1 ${isUser ? 'items-end self-end' : 'items-start self-start'}`}
    >
      <Line quiet>{formatTime(createdAt)}</Line>
      <View
        className={`max-w-full rounded-lg px-3 py-2 ${isUser ? 'bg-brand' : 'border border-edge bg-surface'}`}
      >
        <Text selectable className={`text-caption ${isUser ? 'text-surface' : ''}`}>
          {content || '（空）'}
        </Text>
      </View>
      {isUser ? null : <AnswerDetails {...message} />}
    </View>
  )
}

function AnswerDetails(answer: LoggedMessage) {
  const { scene, provider, tokensIn, tokensOut, latencyMs, citations, options } = answer
  return (
    <>
      <Line quiet>
        {sceneLabel(scene)} · {providerLabel(provider)} · {tokensIn}+{tokensOut} tokens ·{' '}
        {latencyMs}ms
      </Line>
      {citations?.length ? (
        <View className="max-w-full rounded-md bg-muted-soft px-3 py-2">
          <Line quiet strong>
            引用条目：
          </Line>
          {citations.map((citation, at) => (
            <Line key={at} quiet>
              {citationLine(citation)}
            </Line>
          ))}
        </View>
      ) : null}
      {options?.length ? (
        <Inline>
          {options.map((text, at) => (
            <Tag key={at} text={text} tone="brand" />
          ))}
        </Inline>
      ) : null}
    </>
  )
}

const citationLine = ({ source_type, title, price, unit }: Citation) =>
  `· [${source_type || 'kb'}] ${title || '未命名'}${price ? `（${price}${unit ?? ''}）` : ''}`
