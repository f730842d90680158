import type { ReactNode } from 'react'
import { View } from 'react-native'
import type { Path } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Text } from '@/core/ui/text'
import { BackButton } from './back-button'

type Props = {
  title: string
  /** A quieter line below the title. */
  note?: string
  /** Where "back" leads when the screen was opened by a link. */
  fallback?: Path
  backTestID?: string
  /** Whether the screen is a tab, which has nothing to go back to. */
  isTab?: boolean
  /** The small button at the right edge, or whatever else stands there. */
  action?: { label: string; onPress: () => void }
  children?: ReactNode
}

/** The one header of a screen: it stays above the content. */
export function PageHeader({ title, note, fallback, backTestID, isTab, action, children }: Props) {
  return (
    <View className="min-h-16 flex-row items-center gap-3 px-4 py-2">
      {isTab ? null : <BackButton fallback={fallback} testID={backTestID} />}
      <View className="min-w-0 flex-1">
        <Text role="heading" aria-level={1} numberOfLines={2} className="text-title font-bold">
          {title}
        </Text>
        {note ? <Text className="text-small text-muted">{note}</Text> : null}
      </View>
      {action ? <Button small label={action.label} onPress={action.onPress} /> : null}
      {children}
    </View>
  )
}
