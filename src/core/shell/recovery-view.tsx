import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { Tone } from '@/core/ui/theme'

type Action = { label: string; onPress: () => void }

type Props = {
  icon: { name: IconName; tone: Tone }
  title: string
  text: string
  detail?: string
  /** The ways on. One takes the whole width, two stand side by side. */
  actions: Action[]
}

/**
 * Says what has failed, and offers ways on. It fills the screen on its own: whatever normally
 * frames a screen may be what has failed.
 */
export function RecoveryView({ icon, title, text, detail, actions }: Props) {
  return (
    <View className="flex-1 items-center justify-center bg-page px-6 py-12">
      <View className="w-full max-w-[360px] items-center gap-3">
        <View className="mb-2 h-20 w-20 items-center justify-center rounded-3xl bg-danger-soft">
          <Icon name={icon.name} tone={icon.tone} size={36} />
        </View>
        <Text role="heading" aria-level={1} className="text-center text-title font-bold">
          {title}
        </Text>
        <Text numberOfLines={3} className="text-center text-body text-muted">
          {text}
        </Text>
        {detail ? (
          <Text numberOfLines={2} className="text-center text-caption text-muted">
            {detail}
          </Text>
        ) : null}
        <View className="mt-4 w-full flex-row gap-3">
          {actions.map(({ label, onPress }, index) => (
            <View key={label} className="flex-1">
              <Button label={label} onPress={onPress} kind={index === 0 ? 'primary' : 'soft'} />
            </View>
          ))}
        </View>
      </View>
    </View>
  )
}
