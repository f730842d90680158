import { View } from 'react-native'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { VoiceReminder } from './use-voice-reminder'

const TEXTS = {
  synthesizing: '正在合成语音…',
  playing: '正在播报服务提醒…',
  paused: '播报已暂停，可再次点击喇叭重新播报',
  idle: '播报已暂停，可再次点击喇叭重新播报',
}

export function VoiceReminderCard({ phase, progress }: Pick<VoiceReminder, 'phase' | 'progress'>) {
  if (phase === 'idle' && !progress) return null
  const percent = progress === undefined ? undefined : (`${Math.round(progress * 100)}%` as const)
  return (
    <View className="px-4 pb-3">
      <Card className="gap-2">
        <View className="flex-row items-center gap-2">
          <Icon name="volume-high" tone="brand" />
          <Text className="flex-1">{TEXTS[phase]}</Text>
          {percent && <Text className="text-caption text-muted">{percent}</Text>}
        </View>
        {percent && (
          <View className="h-1.5 overflow-hidden rounded-full bg-line">
            <View className="h-full rounded-full bg-brand" style={{ width: percent }} />
          </View>
        )}
      </Card>
    </View>
  )
}
