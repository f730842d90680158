import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Chevron } from '@/core/ui/row'
import { EmptyView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import type { HousekeepingBlock } from '@/domain/catalog/housekeeping'
import type { HousekeepingItem } from '../housekeeping-item'
import { metaLine } from '../item-labels'
import { ItemCover, ItemName, ItemPrice } from '../item-parts'
import { blockIcon, searchZone } from './zone-rules'

type Props = { items: HousekeepingItem[]; blocks: HousekeepingBlock[] }

const Heading = ({ title, aside }: { title: string; aside: string | false }) => (
  <View className="mt-1 flex-row items-baseline justify-between gap-3">
    <Text role="heading" className="text-lead font-bold">
      {title}
    </Text>
    {aside ? <Text className="shrink text-caption text-muted">{aside}</Text> : null}
  </View>
)

export function BlockGrid({ items, blocks }: Props) {
  const count = blocks.length
  return (
    <>
      <Heading
        title="家政服务分类"
        aside={count > 0 && `${count} 大类 · 本月可约 ${items.length} 项`}
      />
      {count === 0 && <EmptyView icon="broom" text="专区筹备中" hint="服务上架后将第一时间呈现" />}
      <View className="-m-[5px] flex-row flex-wrap">
        {blocks.map((block) => (
          <BlockCell key={block.key} block={block} />
        ))}
      </View>
    </>
  )
}

function BlockCell({ block }: { block: HousekeepingBlock }) {
  const router = useSafeRouter()
  const { key, name, icon, subtitle, item_count = 0 } = block
  return (
    <View className="w-1/3 p-[5px]">
      <Card
        flush
        label={`${name}，${item_count}项`}
        onPress={() => router.push('/family/hk-block', { itemId: key, name })}
        className="h-32 items-center px-1 pt-5"
      >
        <Text className="absolute top-1.5 right-2 text-small text-brand">{item_count}项</Text>
        <View className="mb-2 size-11 items-center justify-center rounded-full bg-brand-soft">
          <Icon name={blockIcon(icon)} tone="brand" size={20} />
        </View>
        <Text numberOfLines={1} className="font-semibold">
          {name}
        </Text>
        <Text numberOfLines={1} className="text-small text-muted">
          {subtitle}
        </Text>
      </Card>
    </View>
  )
}

export function SearchResults({ term, items, blocks }: Props & { term: string }) {
  const groups = searchZone(term, items, blocks)
  const total = groups.reduce((sum, { hits }) => sum + hits.length, 0)
  return (
    <>
      <Heading title="搜索结果" aside={total > 0 && `共 ${total} 项`} />
      {total === 0 && (
        <EmptyView
          icon="magnifying-glass"
          text="未找到相关服务"
          hint="换个关键词试试，或点击「免费咨询」让管家帮您找"
        />
      )}
      {groups.map(({ label, hits }) => (
        <View key={label} className="gap-2">
          <Text className="text-caption text-muted">{label}</Text>
          {hits.map((item) => (
            <SearchHitCard key={item.id} item={item} />
          ))}
        </View>
      ))}
    </>
  )
}

function SearchHitCard({ item }: { item: HousekeepingItem }) {
  const router = useSafeRouter()
  return (
    <Card
      onPress={() => router.push('/family/hk-item', { itemId: item.id })}
      className="flex-row items-center gap-3"
    >
      <ItemCover className="size-14" />
      <View className="min-w-0 flex-1">
        <ItemName item={item} />
        <Text className="text-caption text-muted">{metaLine(item)}</Text>
        <ItemPrice item={item} />
      </View>
      <Chevron />
    </Card>
  )
}
