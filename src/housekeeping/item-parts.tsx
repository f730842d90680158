import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { SmartImage } from '@/core/ui/smart-image'
import { EmptyView } from '@/core/ui/state-views'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import type { HousekeepingItem } from './housekeeping-item'
import { badgeOf, fromPrice, GONE } from './item-labels'

type Props = { item: HousekeepingItem; large?: boolean }

export function ItemName({ item, large }: Props) {
  const badge = badgeOf(item)
  return (
    <View className="flex-row items-center gap-2">
      <Text
        role={large ? 'heading' : undefined}
        className={`shrink font-bold ${large ? 'text-title' : 'text-lead'}`}
      >
        {item.name}
      </Text>
      {badge ? (
        <View>
          <Tag {...badge} />
        </View>
      ) : null}
    </View>
  )
}

export function ItemPrice({ item, large }: Props) {
  const { amount, suffix } = fromPrice(item)
  return (
    <Text className={`font-bold text-price ${large ? 'text-headline' : 'text-lead'}`}>
      ¥{amount}
      <Text className="text-caption font-normal text-muted">{suffix}</Text>
    </Text>
  )
}

export const ItemCover = ({ uri, className }: { uri?: string; className: string }) =>
  uri ? (
    <SmartImage uri={uri} className={`rounded-xl ${className}`} />
  ) : (
    <View className={`items-center justify-center rounded-xl bg-brand-soft ${className}`}>
      <Icon name="broom" tone="brand" size={24} />
    </View>
  )

export function ItemGone({ hint }: { hint?: string }) {
  const router = useSafeRouter()
  return (
    <EmptyView icon="triangle-exclamation" text={GONE} hint={hint}>
      <Button label="返回家政专区" onPress={() => router.replace('/family/housekeeping')} />
    </EmptyView>
  )
}
