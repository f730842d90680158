import { ScrollView, View } from 'react-native'
import { failureText } from '@/core/api/api'
import { asText } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { Card } from '@/core/ui/card'
import { keepTogether } from '@/core/ui/keep-together'
import { Screen } from '@/core/ui/screen'
import { EmptyView, ErrorView, SkeletonCards } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { useOfferPlace } from '@/device/city/offer-place'
import { PageHeader } from '@/session/page-header'
import type { HousekeepingItem } from '../housekeeping-item'
import { blockItems } from '../housekeeping-requests'
import { archiveLabel, bookLabel, isAgency, metaLine } from '../item-labels'
import { ItemCover, ItemGone, ItemName, ItemPrice } from '../item-parts'
import { useLiveQuery } from '../use-live-query'

/**
 * What leads here: the app's own screens hand the block's key over as `itemId`, the banners' links
 * as `key`.
 */
const PARAMS = { itemId: asText, key: asText, name: asText }

/** Lists the services of one block of the zone. */
export function FamilyHkBlockScreen() {
  const { itemId, key, name } = useSafeSearchParams(PARAMS)
  const block = itemId || key
  return (
    <Screen>
      <PageHeader title={name || '家政服务'} fallback="/family/housekeeping" />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-1 pb-8">
        {block ? <BlockItems block={block} /> : <ItemGone />}
      </ScrollView>
    </Screen>
  )
}

function BlockItems({ block }: { block: string }) {
  const { data: items, error, refetch } = useLiveQuery(blockItems(block, useOfferPlace()))
  // One failed poll is enough for the error: what was on sale a moment ago need not be so now.
  if (error) {
    const text = failureText(error, '加载失败，请稍后重试')
    return <ErrorView text={text} retryLabel="重新加载" onRetry={() => void refetch()} />
  }
  if (!items) return <SkeletonCards />
  if (items.length === 0) {
    return (
      <EmptyView icon="broom" text="该分类暂无上架服务" hint="服务上架后将第一时间呈现，敬请期待" />
    )
  }
  return (
    <>
      <Text className="text-caption text-muted">共 {items.length} 项服务</Text>
      {items.map((item) => (
        <ItemCard key={item.id} item={item} />
      ))}
    </>
  )
}

function ItemCard({ item }: { item: HousekeepingItem }) {
  const router = useSafeRouter()
  const archive = archiveLabel(item)
  const [pill, ink] = isAgency(item) ? ['', 'text-brand'] : ['bg-brand', 'text-surface']
  return (
    <Card
      onPress={() => router.push('/family/hk-item', { itemId: item.id })}
      className="flex-row gap-3"
    >
      <ItemCover uri={item.gallery?.[0]} className="size-20" />
      <View className="min-w-0 flex-1 gap-0.5">
        <ItemName item={item} />
        {item.subtitle ? (
          <Text numberOfLines={1} className="text-muted">
            {item.subtitle}
          </Text>
        ) : null}
        <Text className="text-caption text-muted">
          {archive
            ? keepTogether([`${metaLine(item)} · `, `建档·${archive}`], false)
            : metaLine(item)}
        </Text>
        <View className="mt-1 flex-row items-center justify-between">
          <ItemPrice item={item} />
          <View className={`rounded-full border border-brand px-3 py-1 ${pill}`}>
            <Text className={`font-semibold ${ink}`}>{bookLabel(item)}</Text>
          </View>
        </View>
      </View>
    </Card>
  )
}
