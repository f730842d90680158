import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { CatalogEntry } from '@/domain/catalog/taxonomy'
import type { TravelRoute } from '../catalog-requests'

type MallProps = { entry: Extract<CatalogEntry, { kind: 'mall' }>; onPress: () => void }

/** A way into the mall. */
export function MallCard({ entry: { title, desc }, onPress }: MallProps) {
  return (
    <View className="flex-row items-center gap-3 border-t border-line px-4 py-3">
      <View className="size-10 items-center justify-center rounded-xl bg-brand-soft">
        <Icon name="store" tone="brand" size={18} />
      </View>
      <View className="min-w-0 flex-1">
        <Text className="font-semibold">{title}</Text>
        <Text numberOfLines={2} className="text-caption text-muted">
          {desc}
        </Text>
      </View>
      <Button small kind="soft" label="去商城" onPress={onPress} />
    </View>
  )
}

type ConsultProps = {
  entry: Extract<CatalogEntry, { kind: 'consult' }>
  routes?: TravelRoute[]
  onPress: () => void
}

/** A business that the platform only refers to. */
export function ConsultCard({ entry, routes = [], onPress }: ConsultProps) {
  const { title, desc, subItems } = entry
  return (
    <View className="gap-3 border-t border-line px-4 py-4">
      <View className="flex-row items-center gap-2">
        <Icon name="headset" tone="brand" size={16} />
        <Text className="flex-1 font-semibold">{title}</Text>
      </View>
      <Text className="text-caption text-muted">{desc}</Text>
      <View className="flex-row flex-wrap gap-2">
        {subItems.map((text) => (
          <View key={text} className="rounded-md bg-brand-soft px-2 py-1">
            <Text className="text-caption text-brand">{text}</Text>
          </View>
        ))}
      </View>
      {routes.length > 0 && (
        <View className="gap-2">
          <Text className="text-caption font-semibold">本城市精选线路</Text>
          {routes.map((route) => (
            <View key={route.name} className="gap-0.5 rounded-xl bg-page px-3 py-2">
              <View className="flex-row justify-between gap-2">
                <Text className="shrink font-semibold">{route.name}</Text>
                <Text className="text-muted">{route.days}</Text>
              </View>
              <Text numberOfLines={2} className="text-caption text-muted">
                {route.desc}
                {route.priceNote ? ` ｜ ${route.priceNote}` : ''}
              </Text>
            </View>
          ))}
        </View>
      )}
      <Button kind="soft" label="提交咨询预约" onPress={onPress} />
    </View>
  )
}
