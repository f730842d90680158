import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { KindIcon } from '@/core/ui/record-kind'
import { Chevron } from '@/core/ui/row'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { groupStyle, rowStyle } from './result-types'
import type { HotRecommendation, ResultGroup, ResultItem } from './search-result'

export function GroupHeading({ type, title, items }: ResultGroup) {
  const { icon, tone } = groupStyle(type)
  return (
    <View className="flex-row items-center gap-2 px-1">
      <Icon name={icon} tone={tone} size={16} />
      <Text role="heading" className="text-lead font-bold">
        {title}
      </Text>
      <Text className="flex-1 text-right text-caption text-muted">{items.length}个结果</Text>
    </View>
  )
}

const ROW = 'min-h-14 flex-row items-center gap-3 px-4 py-3 active:bg-page'

export function ResultRow({ item, onPress }: { item: ResultItem; onPress: () => void }) {
  return (
    <Press onPress={onPress} className={ROW}>
      <KindIcon kind={rowStyle(item.type)} />
      <View className="min-w-0 flex-1 gap-0.5">
        <View className="flex-row flex-wrap items-center gap-x-1.5">
          <Text className="shrink font-semibold">{item.name}</Text>
          {item.isHot ? <Tag text="热门" tone="danger" /> : null}
          {item.isMedical ? <Tag text="需资质" tone="info" /> : null}
        </View>
        {item.sub ? (
          <Text numberOfLines={1} className="text-caption text-muted">
            {item.sub}
          </Text>
        ) : null}
      </View>
      <Price of={item} />
      <Chevron />
    </Press>
  )
}

export function HotRecRow({ item, onPress }: { item: HotRecommendation; onPress: () => void }) {
  return (
    <Press onPress={onPress} className={ROW}>
      <Icon name="fire" tone="orange" size={17} />
      <Text className="min-w-0 flex-1 font-semibold">{item.name}</Text>
      <Price of={item} />
      <Chevron />
    </Press>
  )
}

function Price({ of: { price } }: { of: HotRecommendation }) {
  if (price === null || price === undefined || price === '') return null
  return <Text className="font-bold text-price">¥{price}</Text>
}
