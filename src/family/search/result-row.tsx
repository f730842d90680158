import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Chevron } from '@/core/ui/row'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { colors } from '@/core/ui/theme'
import { groupStyle, rowStyle } from './result-types'
import type { HotRecommendation, ResultGroup, ResultItem } from './search-result'

export function GroupHeading({ type, title, items }: ResultGroup) {
  const { icon, color } = groupStyle(type)
  return (
    <View className="flex-row items-center gap-2 px-1">
      <Icon name={icon} color={color} size={16} />
      <Text role="heading" className="text-lead font-bold">
        {title}
      </Text>
      <Text className="flex-1 text-right text-caption text-muted">{items.length}个结果</Text>
    </View>
  )
}

const ROW = 'min-h-14 flex-row items-center gap-3 px-4 py-3 active:bg-page'

export function ResultRow({ item, onPress }: { item: ResultItem; onPress: () => void }) {
  const { icon, color } = rowStyle(item.type)
  return (
    <Press onPress={onPress} className={ROW}>
      <View
        className="h-10 w-10 items-center justify-center rounded-xl"
        style={{ backgroundColor: `${color}17` }}
      >
        <Icon name={icon} color={color} size={17} />
      </View>
      <View className="min-w-0 flex-1 gap-0.5">
        <View className="flex-row items-center gap-1.5">
          <Text numberOfLines={1} className="shrink font-semibold">
            {item.name}
          </Text>
          {item.isHot ? <Tag text="热门" color={colors.danger} bg={colors['danger-soft']} /> : null}
          {item.isMedical ? (
            <Tag text="需资质" color={colors.info} bg={colors['info-soft']} />
          ) : null}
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
      <Icon name="fire" color="#C25E1E" size={17} />
      <Text numberOfLines={1} className="min-w-0 flex-1 font-semibold">
        {item.name}
      </Text>
      <Price of={item} />
      <Chevron />
    </Press>
  )
}

function Price({ of: { price } }: { of: HotRecommendation }) {
  if (price === null || price === undefined || price === '') return null
  return <Text className="font-bold text-warning">¥{price}</Text>
}
