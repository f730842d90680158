import { Drawer, Line, Loaded } from '@/console/kit'
import { Transcript, useTranscript } from './transcript'

/** A conversation in a drawer: the branch console has no page for it. */
export function TranscriptDrawer(props: { sessionId: number | string; onClose: () => void }) {
  const { query, title, subtitle, handOff } = useTranscript(props.sessionId)
  return (
    <Drawer
      title={title}
      beside={<Line tone="muted">{subtitle}</Line>}
      actions={[handOff]}
      onClose={props.onClose}
    >
      <Loaded query={query}>{({ messages }) => <Transcript messages={messages} />}</Loaded>
    </Drawer>
  )
}
