import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Press } from '@/core/ui/press'
import { Chevron } from '@/core/ui/row'
import { Text } from '@/core/ui/text'
import { monthOf } from '@/domain/catalog/service-package'
import type { HomeContent } from '../home-content'
import { HomeSection } from './home-section'

type Props = {
  monthly: HomeContent['monthly']
  onOpenPackage: (id: number) => void
  onOpenItem: (id: number) => void
}

const perPeriod = (times?: number | null) => (times ? `/期（共${times}次）` : '/月')

/** Shows what can be had by the month. */
export function MonthlyPlans({ monthly: { packages, items }, onOpenPackage, onOpenItem }: Props) {
  if (packages.length + items.length === 0) return null
  return (
    <HomeSection title="包月套餐 · 更省心">
      <View className="rounded-2xl bg-surface px-4">
        {packages.map((pack, index) => {
          const { visits, price } = monthOf(pack)!
          return (
            <Row
              key={pack.id}
              name={pack.name}
              line={`${pack.description ?? ''} ｜ ${visits}次/月`}
              price={`¥${price}`}
              per={perPeriod(visits)}
              isFirst={index === 0}
              onPress={() => onOpenPackage(pack.id)}
            />
          )
        })}
        {items.map(({ id, name, price, monthly_price, monthly_times }, index) => (
          <Row
            key={id}
            name={name}
            line={
              <>
                单次 <Price amount={price} /> ｜ 包月 <Price amount={monthly_price || '-'} />
                {perPeriod(monthly_times)}
              </>
            }
            isFirst={index + packages.length === 0}
            onPress={() => onOpenItem(id)}
          />
        ))}
      </View>
    </HomeSection>
  )
}

const Price = ({ amount }: { amount: number | string }) => (
  <Text className="text-caption text-price">¥{amount}</Text>
)

type RowProps = {
  name: string
  line: ReactNode
  price?: string
  per?: string
  isFirst: boolean
  onPress: () => void
}

const Row = ({ name, line, price, per, isFirst, onPress }: RowProps) => (
  <Press
    onPress={onPress}
    className={`flex-row items-center gap-3 py-3 ${isFirst ? '' : 'border-t border-line'}`}
  >
    <View className="flex-1 gap-0.5">
      <Text numberOfLines={2} className="font-semibold">
        {name}
      </Text>
      <Text numberOfLines={4} className="text-caption text-muted">
        {line}
      </Text>
    </View>
    {price ? (
      <View className="items-end">
        <Text className="text-lead font-bold text-price">{price}</Text>
        <Text className="text-caption text-muted">{per}</Text>
      </View>
    ) : (
      <Chevron />
    )}
  </Press>
)
