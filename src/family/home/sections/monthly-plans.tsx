import { View } from 'react-native'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import { monthOf } from '@/domain/catalog/service-package'
import type { HomeContent } from '../home-content'
import { HomeSection } from './home-section'

type Props = {
  packages: HomeContent['monthly']
  onOpen: (id: number) => void
}

/** Shows what can be had by the month. */
export function MonthlyPlans({ packages, onOpen }: Props) {
  if (packages.length === 0) return null
  return (
    <HomeSection title="包月套餐 · 更省心">
      <View className="rounded-2xl bg-surface px-4">
        {packages.map((pack, index) => {
          const { visits, price } = monthOf(pack)!
          return (
            <Press
              key={pack.id}
              onPress={() => onOpen(pack.id)}
              className={`flex-row items-center gap-3 py-3 ${index > 0 ? 'border-t border-line' : ''}`}
            >
              <View className="flex-1 gap-0.5">
                <Text numberOfLines={2} className="font-semibold">
                  {pack.name}
                </Text>
                <Text numberOfLines={4} className="text-caption text-muted">
                  {`${pack.description ?? ''} ｜ ${visits}次/月`}
                </Text>
              </View>
              <View className="items-end">
                <Text className="text-lead font-bold text-price">¥{price}</Text>
                <Text className="text-caption text-muted">/期（共{visits}次）</Text>
              </View>
            </Press>
          )
        })}
      </View>
    </HomeSection>
  )
}
