import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import type { Tone } from '@/core/ui/theme'
import { useTone } from '@/core/ui/use-tone'

type Props = { icon: IconName; tone: Tone; text: string; lines?: number } & (
  | { onPress?: undefined; wayText?: undefined }
  /** The words for where a press leads. */
  | { onPress: () => void; wayText: string }
)

/** Says what holds for the whole chat, below its header. */
export function NoticeStrip({ icon, tone, text, lines, wayText, onPress }: Props) {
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
      {wayText ? (
        <Press onPress={onPress} className="-my-2 justify-center pl-2">
          <Text className="text-caption font-bold underline" style={{ color }}>
            {wayText}
          </Text>
        </Press>
      ) : null}
    </View>
  )
}
