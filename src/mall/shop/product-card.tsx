import { View } from 'react-native'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { SmartImage } from '@/core/ui/smart-image'
import { Skeleton } from '@/core/ui/state-views'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import type { MallProduct } from '../product/mall-product'

type Props = { product: MallProduct; isTried: boolean; onPress: () => void }

export function ProductCard({ product, isTried, onPress }: Props) {
  const { name, description, price, sales = 0 } = product
  const picture = product.thumbnailUrl || product.image_url || product.image_urls?.[0]
  return (
    <View className="w-1/2 p-1.5">
      <Card flush label={`${name}，¥${price}${isTried ? '，已体验' : ''}`} onPress={onPress}>
        {picture ? <SmartImage uri={picture} className="h-36" /> : <NoPicture className="h-36" />}
        {isTried && (
          <View className="absolute top-2 left-2">
            <StatusPill status={{ text: '已体验', tone: 'neutral', solid: true }} />
          </View>
        )}
        <View className="gap-0.5 p-3">
          <Text className="font-semibold">{name}</Text>
          <Text numberOfLines={3} className="min-h-5 text-caption text-muted">
            {description}
          </Text>
          <View className="flex-row items-baseline justify-between gap-1">
            <Text className="text-lead font-bold text-price">¥{price}</Text>
            <Text numberOfLines={1} className="shrink text-small text-muted">
              已售{sales}
            </Text>
          </View>
        </View>
      </Card>
    </View>
  )
}

export function NoPicture({ className }: { className: string }) {
  return (
    <View className={`items-center justify-center gap-1 bg-muted-soft ${className}`}>
      <Icon name="image" tone="muted" size={28} />
      <Text className="text-caption text-muted">暂无图片</Text>
    </View>
  )
}

export function SkeletonGrid() {
  return (
    <View role="status" aria-label="加载中..." className="flex-row flex-wrap">
      {[1, 2, 3, 4, 5, 6].map((key) => (
        <View key={key} className="w-1/2 p-1.5">
          <Card flush>
            <View className="h-36 bg-line" />
            <View className="h-23.5 justify-center gap-2.5 p-3">
              <Skeleton className="h-4 w-4/5" />
              <Skeleton className="h-3.5 w-3/5" />
              <Skeleton className="h-4 w-2/5" />
            </View>
          </Card>
        </View>
      ))}
    </View>
  )
}
