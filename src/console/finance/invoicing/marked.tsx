import type { ReactNode } from 'react'
import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import type { ColorToken } from '@/core/ui/theme'

export type Mark = { icon: IconName; tone: ColorToken }

/** A row's first lines, behind the icon of its kind. */
export function Marked({ icon, tone, children }: Mark & { children: ReactNode }) {
  return (
    <View className="max-w-full flex-row items-center gap-3">
      <View className="w-5 items-center">
        <Icon name={icon} tone={tone} size={15} />
      </View>
      <View className="shrink gap-0.5">{children}</View>
    </View>
  )
}
