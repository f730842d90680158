import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'

type Props = {
  title: string
  /** Stands quietly beside the title. */
  note?: string
  action?: { label: string; onPress: () => void }
  children?: ReactNode
}

/** One question of the booking, with its answers below. */
export function BookingSection({ title, note, action, children }: Props) {
  return (
    <View className="gap-1">
      <View className="min-h-11 flex-row items-center justify-between gap-3">
        <Text role="heading" className="shrink text-lead font-bold">
          {title}
          {note ? <Text className="text-caption text-muted">{note}</Text> : null}
        </Text>
        {action ? (
          <Press label={action.label} onPress={action.onPress} className="justify-center pl-3">
            <Text className="font-semibold text-brand">{action.label}</Text>
          </Press>
        ) : null}
      </View>
      <View className="gap-3">{children}</View>
    </View>
  )
}

/** What the family should know, set apart from what it can tap. */
export const Hint = ({ children }: { children: ReactNode }) => (
  <Text className="text-caption text-muted">{children}</Text>
)
