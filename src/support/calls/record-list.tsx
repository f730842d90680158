import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import { useTone } from '@/core/ui/use-tone'
import { useRecordings } from '@/device/sound/use-recordings'
import { CallCard, type CallLook, useCallLook } from './call-look'
import type { CallOutcome } from './call-texts'

const MOST_ROWS = 5

interface RecordRow {
  id: number
  parties: string
  detail: string
  outcome: CallOutcome
  length: string
  isPlayable: boolean
}

interface Props {
  variant?: string
  icon: IconName
  title: string
  note: string
  rows: RecordRow[]
  recordingUrl: (id: number) => Promise<string | undefined>
  /** Names the card in the developer's log. */
  logTag: string
}

/** The newest calls of an order, with a player of their own. */
export function RecordList({ variant, icon, title, note, rows, recordingUrl, logTag }: Props) {
  const { playing, toggleRecording } = useRecordings((error) =>
    console.warn(`[${logTag}] 录音播放失败:`, error),
  )
  const look = useCallLook(variant)
  if (rows.length === 0) return null
  return (
    <CallCard look={look}>
      <View className="flex-row items-center gap-2.5">
        <Icon name={icon} color={look.brand} size={18} />
        <View className="flex-1 flex-row flex-wrap items-baseline">
          <Text role="heading" className="text-lead font-bold" style={{ color: look.ink }}>
            {title}
          </Text>
          <Text className="text-caption" style={{ color: look.muted }}>
            {note}
          </Text>
        </View>
        <Text className="text-caption" style={{ color: look.muted }}>
          {rows.length} 条
        </Text>
      </View>
      {rows.slice(0, MOST_ROWS).map((row) => (
        <Call
          key={row.id}
          {...row}
          look={look}
          isPlaying={row.id === playing}
          onToggle={() => void toggleRecording(row.id, () => recordingUrl(row.id))}
        />
      ))}
    </CallCard>
  )
}

type CallProps = RecordRow & { look: CallLook; isPlaying: boolean; onToggle: () => void }

function Call({ parties, detail, outcome, length, isPlayable, look, ...play }: CallProps) {
  const color = look[outcome.tone]
  const stop = useTone({ tone: 'danger', solid: true })
  const ink = play.isPlaying ? stop.color : look.brand
  return (
    <View className="flex-row gap-2.5 border-t pt-3" style={{ borderColor: look.line }}>
      <View className="w-4.5 items-center pt-1">
        <Icon name={outcome.icon} color={color} size={15} />
      </View>
      <View className="flex-1 gap-0.5">
        <Text className="font-semibold" style={{ color: look.ink }}>
          {parties}
        </Text>
        <Text className="text-caption" style={{ color: look.muted }}>
          {detail}
        </Text>
      </View>
      <View className="items-end gap-0.5">
        <Text className="font-semibold" style={{ color }}>
          {outcome.label}
        </Text>
        <Text style={{ color: look.muted }}>{length}</Text>
        {isPlayable ? (
          <Press onPress={play.onToggle} className="justify-end">
            <View
              className="h-9 min-w-21 flex-row items-center justify-center gap-1.5 rounded-full px-3"
              style={{ backgroundColor: play.isPlaying ? stop.bg : look.soft }}
            >
              <Icon name={play.isPlaying ? 'stop' : 'play'} color={ink} size={12} />
              <Text className="text-caption font-semibold" style={{ color: ink }}>
                {play.isPlaying ? '停止' : '听录音'}
              </Text>
            </View>
          </Press>
        ) : null}
      </View>
    </View>
  )
}
