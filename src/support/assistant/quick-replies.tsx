import { View } from 'react-native'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'

/** Offers things to say with one tap. Unlike a button's label, a long one wraps. */
export function QuickReplies({
  texts,
  onPick,
}: {
  texts: string[]
  onPick: (text: string) => void
}) {
  if (texts.length === 0) return null
  return (
    <View className="flex-row flex-wrap gap-2">
      {[...new Set(texts)].map((text) => (
        <Press
          key={text}
          onPress={() => onPick(text)}
          className="max-w-full justify-center rounded-[22px] border border-edge bg-surface px-4 py-2"
        >
          <Text className="text-brand">{text}</Text>
        </Press>
      ))}
    </View>
  )
}
