import type { ReactNode } from 'react'
import { View } from 'react-native'
import { type Action, Button } from '@/console/kit'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'

type Props = {
  title?: string
  description: string
  action?: Action
  children?: ReactNode
}

/** Tells the staff which place in the apps a page feeds. */
export function ContentHint(props: Props) {
  const { title = '对应 APP 位置', description, action, children } = props
  return (
    <View className="gap-3 rounded-lg border border-brand/20 bg-brand-soft px-4 py-3">
      <View className="flex-row items-center gap-3">
        <View className="h-9 w-9 items-center justify-center rounded-md bg-surface">
          <Icon name="mobile-screen-button" tone="brand" size={16} />
        </View>
        <View className="flex-1">
          <Text className="text-caption font-semibold text-brand-deep">{title}</Text>
          <Text selectable className="min-h-5 text-small text-brand-deep">
            {description}
          </Text>
        </View>
      </View>
      {children ? <View>{children}</View> : null}
      {action ? (
        <View className="self-start">
          <Button kind="primary" {...action} />
        </View>
      ) : null}
    </View>
  )
}
