import { View } from 'react-native'
import { Card } from '@/core/ui/card'
import { Text } from '@/core/ui/text'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { Hint } from './booking-section'
import { toolsOf } from './care-needs'

/** Shows what the caregiver will do, bring and know. */
export function ServiceDetails({ items }: { items: readonly CatalogItem[] }) {
  if (items.length === 0) return null
  return (
    <Card className="gap-3">
      <View>
        <Text className="font-bold">服务详情明细</Text>
        <Hint>所选服务的标准时长、包含细分类目与服务标准</Hint>
      </View>
      {items.map((item) => (
        <View key={item.id} className="gap-1.5 border-t border-line pt-3">
          <View className="flex-row flex-wrap items-baseline justify-between gap-x-3">
            <Text className="font-semibold">{item.name}</Text>
            {item.duration_min > 0 ? (
              <Text className="text-muted">标准时长 约{item.duration_min}分钟</Text>
            ) : null}
          </View>
          <Contents item={item} />
          <Standards item={item} />
        </View>
      ))}
    </Card>
  )
}

function Contents({ item: { description = '', sub_type } }: { item: CatalogItem }) {
  const parts = [...new Set(description.split(/[、，,]/).map((part) => part.trim()))].filter(
    Boolean,
  )
  if (parts.length === 0) return sub_type ? <Hint>所属细分类目：{sub_type}</Hint> : null
  return (
    <View className="flex-row flex-wrap gap-1.5">
      {parts.map((part) => (
        <Text key={part} className="rounded-md bg-brand-soft px-2 py-0.5 text-caption text-brand">
          {part}
        </Text>
      ))}
    </View>
  )
}

function Standards({ item }: { item: CatalogItem }) {
  const certificates = item.cert_types?.length ? item.cert_types.join('、') : item.cert_type
  const tools = toolsOf(item)
  return (
    <>
      {certificates ? <Hint>服务标准：护理员须持 {certificates} 上岗</Hint> : null}
      {tools.length > 0 ? <Hint>必备配套工具：{tools.join('、')}</Hint> : null}
    </>
  )
}
