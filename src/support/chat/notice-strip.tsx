import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { Tone } from '@/core/ui/theme'
import { useTone } from '@/core/ui/use-tone'

type Props = { icon: IconName; tone: Tone; text: string; lines?: number }

/** Says what holds for the whole chat, below its header. */
export function NoticeStrip({ icon, tone, text, lines }: Props) {
  const { color, bg } = useTone({ tone })
  return (
    <View
      role="status"
      className="flex-row items-center gap-2 px-4 py-2"
      style={{ backgroundColor: bg }}
    >
      <Icon name={icon} color={color} size={14} />
      <Text numberOfLines={lines} className="flex-1 text-caption" style={{ color }}>
        {text}
      </Text>
    </View>
  )
}
