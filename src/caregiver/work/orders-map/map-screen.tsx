import { useRef, useState } from 'react'
import { ScrollView, View } from 'react-native'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Chips } from '@/core/ui/chips'
import { Screen } from '@/core/ui/screen'
import { ErrorLine, SkeletonCards } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { getMapKey } from '@/device/map/map-keys'
import { MapLegend } from '@/device/map/map-legend'
import { MAP_HEIGHT, ScreenMap } from '@/device/map/screen-map'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import {
  countedGroups,
  markerOf,
  type OrderPin,
  OWN_MARKER,
  type PinFilter,
  regionOf,
  shownPins,
} from './order-pins'
import { OwnPlaceCard, useOwnPlace } from './own-place'
import { orderPins } from './pin-requests'
import { PinRow } from './pin-row'

/** Where the open, the taken and the completed orders are. */
export function CgMapScreen() {
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  return ready ? <OrdersMap /> : <Screen />
}

function OrdersMap() {
  const own = useOwnPlace()
  const { data, isPending, isError, refetch } = useScreenQuery(orderPins())
  const pins = data ?? []
  const [filter, setFilter] = useState<PinFilter>('all')
  const [located, setLocated] = useState<OrderPin>()
  const page = useRef<ScrollView>(null)
  const shown = shownPins(pins, filter)
  const groups = countedGroups(data)
  const ownMarker = own.place ? [{ ...OWN_MARKER, ...own.place, subtitle: own.address }] : []

  return (
    <Screen>
      <PageHeader title="服务地图" />
      <ScrollView ref={page} contentContainerClassName="gap-3 px-4 pt-1 pb-8">
        <OwnPlaceCard {...own} />
        <ScreenMap
          mapKey={getMapKey('caregiver')}
          height={MAP_HEIGHT}
          markers={[...ownMarker, ...shown.map(markerOf)]}
          initialRegion={regionOf({ located, own: own.place, pins, filter })}
          onMarkerPress={({ id }) =>
            setLocated(pins.find((pin) => markerOf(pin).id === id) ?? located)
          }
        />
        <MapLegend entries={[{ label: OWN_MARKER.title, color: OWN_MARKER.color }, ...groups]} />
        <View className="-mx-4">
          <Chips<PinFilter>
            scroll
            label="工单类型"
            choices={[{ key: 'all', label: '全部' }, ...groups]}
            value={filter}
            onChange={setFilter}
          />
        </View>

        {isPending ? <SkeletonCards count={2} /> : null}
        {isError ? <ErrorLine text="工单位置加载失败" onRetry={() => void refetch()} /> : null}
        {!isPending && !isError && shown.length === 0 ? (
          <Text className="py-8 text-center text-muted">暂无工单位置（接单后会显示在这里）</Text>
        ) : null}
        {shown.map((pin) => (
          <PinRow
            key={`${pin.group}-${pin.orderId}`}
            pin={pin}
            from={own.place}
            onPress={() => {
              setLocated(pin)
              // The page goes up to the map, which would move unseen from further down the list.
              page.current?.scrollTo({ y: 0 })
            }}
          />
        ))}
      </ScrollView>
    </Screen>
  )
}
