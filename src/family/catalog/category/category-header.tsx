import { View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { NamedIcon } from '@/core/ui/icon/named-icon'
import { Text } from '@/core/ui/text'
import type { CategoryPage } from '@/domain/catalog/taxonomy'
import { BackButton } from '@/session/back-button'
import { headerDesc } from './category-view'

type Props = {
  page: Pick<CategoryPage, 'title' | 'desc' | 'icon'>
  /** How many services there are; unknown until the catalogue has been read. */
  count?: number
}

export function CategoryHeader({ page: { title, desc, icon }, count }: Props) {
  const { top } = useSafeAreaInsets()
  return (
    <View className="bg-brand px-4 pb-2" style={{ paddingTop: top + 8 }}>
      <View className="min-h-12 flex-row items-center gap-3">
        <BackButton />
        <View className="size-9 items-center justify-center rounded-xl bg-white/20">
          <NamedIcon name={icon} fallback="house-medical" tone="surface" size={18} />
        </View>
        <View className="min-w-0 flex-1">
          <Text role="heading" aria-level={1} className="text-title font-bold text-surface">
            {title}
          </Text>
          <View className="flex-row flex-wrap">
            <Text className="text-caption text-surface">
              {count === undefined ? desc : `${headerDesc(desc, count)} · `}
            </Text>
            {count === undefined ? null : (
              <Text className="text-caption text-surface">{count}项在售</Text>
            )}
          </View>
        </View>
      </View>
    </View>
  )
}
