import { ConsolePage, EmptyState, Loaded, Section } from '@/console/kit'
import { asText } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { Transcript, useTranscript } from './transcript'

export function AdminAiChatDetail() {
  const { sessionId } = useSafeSearchParams({ sessionId: asText })
  const router = useSafeRouter()
  const back = () => router.backOr('/admin/ai-workbench')
  if (sessionId) return <TranscriptPage key={sessionId} sessionId={sessionId} onBack={back} />
  return (
    <ConsolePage title="会话记录">
      <EmptyState
        title="缺少会话参数，请从会话列表进入"
        actions={[{ label: '返回', onPress: back }]}
      />
    </ConsolePage>
  )
}

function TranscriptPage({ sessionId, onBack }: { sessionId: string; onBack: () => void }) {
  const { query, title, subtitle, handOff } = useTranscript(sessionId)
  return (
    <ConsolePage title={title} subtitle={subtitle} onBack={onBack} actions={[handOff]}>
      <Loaded query={query}>
        {({ messages }) => (
          <Section>
            <Transcript messages={messages} />
          </Section>
        )}
      </Loaded>
    </ConsolePage>
  )
}
