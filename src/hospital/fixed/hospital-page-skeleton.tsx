import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'

type Props = { title: string; description: string; icon?: IconName }

/** A module that the menu offers, and whose business functions are not open. */
export function HospitalPageSkeleton({ title, description, icon = 'circle-info' }: Props) {
  return (
    <View className="flex-1 items-center justify-center gap-2 bg-page px-6 pb-24">
      <View className="mb-2 h-18 w-18 items-center justify-center rounded-2xl bg-brand-soft">
        <Icon name={icon} tone="brand" size={30} />
      </View>
      <Text role="heading" aria-level={1} className="text-title font-bold">
        {title}
      </Text>
      <Text className="text-center text-caption text-muted">{description}</Text>
      <View className="mt-3 rounded-full bg-brand-soft px-4 py-1.5">
        <Text className="text-small text-brand-deep">模块骨架已就绪 · 业务功能在后续版本开放</Text>
      </View>
    </View>
  )
}
