import { useRef, useState } from 'react'
import { ScrollView, View } from 'react-native'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asNumber } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Screen } from '@/core/ui/screen'
import { EmptyView, SkeletonCards } from '@/core/ui/state-views'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import { calculateDistance, formatDistance } from '@/device/location/location-api'
import { getMapKey } from '@/device/map/map-keys'
import { MapLegend } from '@/device/map/map-legend'
import { navigateToTencentMap } from '@/device/map/navigate'
import { FIRST_CENTRE, MAP_HEIGHT, ScreenMap } from '@/device/map/screen-map'
import type { MapMarker, MapRegion } from '@/device/map/use-map-page'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { type ElderMapEntry, eldersMap } from './map-requests'
import { PositionCard } from './position-card'
import { useMyPosition } from './use-my-position'

const ME = { label: '我的位置', color: palette.pinOwn }
const ELDER = { label: '老人位置', color: palette.pinTaken }

const asDegrees = (most: number) => (value: unknown) => {
  const degrees = asNumber(value)
  return degrees !== undefined && Math.abs(degrees) <= most ? degrees : undefined
}
const PARAMS = { lat: asDegrees(90), lng: asDegrees(180) }

type Place = typeof FIRST_CENTRE

const placeOf = ({ lat, lng }: ElderMapEntry) =>
  Number.isFinite(lat) && Number.isFinite(lng) ? ({ lat, lng } as Place) : undefined

const markerId = ({ elder_id }: ElderMapEntry) => `elder-${elder_id}`

function markerOf(elder: ElderMapEntry): MapMarker | [] {
  const place = placeOf(elder)
  const texts = { title: elder.elder_name, subtitle: elder.service_title ?? undefined }
  return place ? { id: markerId(elder), color: ELDER.color, ...place, ...texts } : []
}

function navigateToElder(elder?: ElderMapEntry) {
  if (!elder) return void showAlert('提示', '暂无可导航的老人位置')
  void navigateToTencentMap({
    ...placeOf(elder),
    name: elder.elder_name || '老人位置',
    noCoordMessage: '该老人坐标缺失，无法发起导航',
  })
}

/** Where the family is, where its elders are, and the way there. */
export function FamilyMapScreen() {
  const { ready } = useRequireAuth('family')
  return ready ? <EldersMap /> : <Screen />
}

function EldersMap() {
  const [centre, setCentre] = useState<MapRegion>()
  const [chosenId, setChosenId] = useState<number>()
  const page = useRef<ScrollView>(null)
  const me = useMyPosition(useSafeSearchParams(PARAMS), setCentre)
  const query = useScreenQuery(eldersMap)
  const elders = query.data ?? []
  const goal = elders.find(({ elder_id }) => elder_id === chosenId) ?? elders[0]
  const fix = typeof me.position === 'string' ? undefined : me.position
  const here = fix && { lat: fix.latitude, lng: fix.longitude }
  const subtitle = fix?.address ?? undefined
  const own = here ? [{ id: 'me', title: ME.label, color: ME.color, subtitle, ...here }] : []

  function locateElder(elder?: ElderMapEntry) {
    if (!elder) return
    setChosenId(elder.elder_id)
    const place = placeOf(elder)
    if (place) setCentre({ ...place, zoom: 15 })
  }

  return (
    <Screen>
      <PageHeader title="位置地图">
        <Button
          small
          kind="soft"
          label={me.isLocating ? '定位中…' : '定位到我的位置'}
          busy={me.isLocating}
          onPress={me.locate}
        />
      </PageHeader>
      <ScrollView ref={page} contentContainerClassName="gap-3 px-4 pt-1 pb-8">
        <PositionCard {...me} />
        <ScreenMap
          mapKey={getMapKey('family')}
          height={MAP_HEIGHT}
          markers={[...own, ...elders.flatMap(markerOf)]}
          initialRegion={
            centre ?? { ...(elders.map(placeOf).find(Boolean) ?? FIRST_CENTRE), zoom: 12 }
          }
          accuracyCircle={here && { ...here, radius: fix?.accuracy ?? 0 }}
          onMarkerPress={({ id }) => locateElder(elders.find((elder) => markerId(elder) === id))}
        />
        <Button
          icon="location-arrow"
          disabled={!query.data}
          label={goal ? `导航到${goal.elder_name}` : '导航'}
          spoken="导航到老人位置"
          onPress={() => navigateToElder(goal)}
        />
        <MapLegend entries={[ME, ELDER]} />
        <Text role="heading" className="text-lead font-bold">
          老人位置{query.data ? `（${elders.length}）` : ''}
        </Text>
        <QueryView
          inline
          query={query}
          failure="老人位置加载失败"
          loading={<SkeletonCards count={1} />}
        >
          {() =>
            elders.length === 0 ? (
              <EmptyView icon="map" text="暂无老人位置（下过单的老人会显示在这里）" />
            ) : (
              elders.map((elder) => (
                <ElderRow
                  key={elder.elder_id}
                  elder={elder}
                  from={here}
                  onPress={() => {
                    locateElder(elder)
                    // The page goes up to the map, which would move unseen from further down the
                    // list.
                    page.current?.scrollTo({ y: 0 })
                  }}
                />
              ))
            )
          }
        </QueryView>
      </ScrollView>
    </Screen>
  )
}

type RowProps = { elder: ElderMapEntry; from?: Place; onPress: () => void }

function ElderRow({ elder, from, onPress }: RowProps) {
  const { elder_name: name, age, service_title, address_detail } = elder
  const to = placeOf(elder)
  return (
    <Card flush className="flex-row items-center pr-3">
      <Press
        label={`定位${name}`}
        onPress={onPress}
        className="min-w-0 flex-1 flex-row items-center gap-3 py-3 pr-2 pl-4"
      >
        <View className="size-10 items-center justify-center rounded-full bg-brand-soft">
          <Icon name="user" tone="brand" />
        </View>
        <View className="min-w-0 flex-1">
          <View className="flex-row flex-wrap items-center gap-x-2">
            <Text className="font-bold">{name}</Text>
            {age ? <Text className="text-caption text-muted">{age}岁</Text> : null}
            <Tag text="定位" tone="brand" />
          </View>
          {from && to ? (
            <Text className="text-caption text-brand">
              距我 {formatDistance(calculateDistance(from.lat, from.lng, to.lat, to.lng))}
            </Text>
          ) : null}
          <Text className="text-caption text-muted">
            {service_title ? `服务：${service_title}` : '暂无服务记录'}
          </Text>
          <Text className="text-caption text-muted">{address_detail || '暂无地址'}</Text>
        </View>
      </Press>
      <Press
        label={`导航到${name}`}
        onPress={() => navigateToElder(elder)}
        className="justify-center"
      >
        <Text className="rounded-full bg-brand px-4 py-1.5 font-semibold text-surface">导航</Text>
      </Press>
    </Card>
  )
}
