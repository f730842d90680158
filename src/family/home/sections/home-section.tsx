import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'

type Props = {
  title: string
  /** What stands at the end of the heading, and where it leads. */
  action?: { label: string; onPress: () => void; isWarning?: boolean }
  children: ReactNode
}

/** One part of the home under its heading. */
export function HomeSection({ title, action, children }: Props) {
  return (
    <View className="px-4 pt-2">
      <View className="min-h-11 flex-row items-center justify-between">
        <Text role="heading" className="shrink text-lead font-bold">
          {title}
        </Text>
        {action && (
          <Press onPress={action.onPress} className="flex-row items-center gap-1 pl-4">
            <Text className={action.isWarning ? 'text-warning' : 'text-caption text-muted'}>
              {action.label}
            </Text>
            <Icon
              name={action.isWarning ? 'rotate' : 'chevron-right'}
              tone={action.isWarning ? 'warning' : 'muted'}
              size={12}
            />
          </Press>
        )}
      </View>
      {children}
    </View>
  )
}
