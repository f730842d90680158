import type { ReactNode } from 'react'
import { ScrollView, View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { shadows } from '@/core/ui/theme'

type Props = {
  title: string
  subtitle: string
  width: number
  footer?: ReactNode
  children: ReactNode
}

/** The page of somebody who is not in a console yet. Its card is held by the top, and grows down. */
export function EntranceCard({ title, subtitle, width, footer, children }: Props) {
  return (
    <View className="flex-1 bg-page">
      <View className="absolute inset-x-0 top-0 h-[42%] bg-brand-deep" />
      <ScrollView
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="items-center px-4 pb-6"
      >
        <View className="h-12 web:h-[max(16px,calc((100vh-660px)/2))]" />
        <View
          role="main"
          className="w-full gap-4 rounded-xl bg-surface px-4 py-6 sm:px-8"
          style={{ maxWidth: width, boxShadow: shadows.column }}
        >
          <View className="flex-row items-center gap-3">
            <View className="h-12 w-12 items-center justify-center rounded-xl bg-brand">
              <Icon name="house-chimney" tone="surface" size={22} />
            </View>
            <View className="flex-1">
              <Text role="heading" aria-level={1} className="text-title font-bold">
                晴禾乐居 · {title}
              </Text>
              <Text className="text-caption text-muted">{subtitle}</Text>
            </View>
          </View>
          {children}
        </View>
        {footer}
      </ScrollView>
    </View>
  )
}
