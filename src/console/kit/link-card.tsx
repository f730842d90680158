import { View } from 'react-native'
import type { Link } from '@/core/router/safe-router'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { Control } from './control'

type Props = Link & { icon: IconName; title: string; desc: string }

/** A card that leads to another page, and says what is found there. */
export function LinkCard({ icon, title, desc, ...link }: Props) {
  return (
    <Control
      {...link}
      label={title}
      className="grow flex-row items-center gap-3 rounded-lg border border-line bg-surface p-4 hover:border-brand"
    >
      <View className="h-8 w-8 items-center justify-center rounded-md bg-brand-soft">
        <Icon name={icon} tone="brand" size={15} />
      </View>
      <View className="flex-1 gap-0.5">
        <Text className="font-semibold">{title}</Text>
        <Text className="text-small text-muted">{desc}</Text>
      </View>
      <Icon name="chevron-right" tone="muted" size={12} />
    </Control>
  )
}
