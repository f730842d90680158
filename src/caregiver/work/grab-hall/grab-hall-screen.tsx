import { useEffect, useEffectEvent, useState } from 'react'
import { FlatList, View } from 'react-native'
import { apiErrorText } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import { usePull } from '@/core/query/use-pull'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Chips } from '@/core/ui/chips'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Screen } from '@/core/ui/screen'
import { ErrorView, LoadingView } from '@/core/ui/state-views'
import { CAREGIVER_CONTENT_BOTTOM_PADDING } from '@/core/ui/tab-bar-size'
import { Tabs } from '@/core/ui/tabs'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'
import { useNewOrders } from '../announcer/new-orders'
import { NoOpenOrders } from '../hall/qualification-notices'
import { useHallQuery } from '../hall/use-hall-query'
import { fullTexts } from '../order-card/card-texts'
import { NewMark } from '../order-card/new-mark'
import { OrderCard } from '../order-card/order-card'
import { Distance, DistanceText, useOwnPosition } from '../order-card/own-position'
import { StatusBanner } from '../order-card/status-banner'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'
import { ALL_TYPES, grabAddress, grabList, grabTip, type SortKey, serviceTypes } from './grab-list'
import { useGrab } from './use-grab'

const SORTS = [
  { key: 'distance', label: '距离最近' },
  { key: 'income', label: '收入最高' },
] as const

/** The open orders, nearest or best paid first, each to be taken on the spot. */
export function CgGrabHallScreen() {
  const router = useSafeRouter()
  const { isLoaded, isCaregiver } = useCaregiverLogin()
  const query = useHallQuery()
  const pull = usePull(query)
  const grabButton = useGrab()
  const newIds = useNewOrders()
  const [sortKey, setSortKey] = useState<SortKey>('distance')
  const [type, setType] = useState(ALL_TYPES)

  const own = useOwnPosition()
  const locate = useEffectEvent(own.locate)
  useEffect(() => void locate(), [])

  if (!isLoaded) return <Screen />
  const hall = query.data
  const available = safeArray(hall?.available)
  const types = serviceTypes(available, type).map((name) => ({ key: name, label: name }))
  const failure = !hall && query.error && apiErrorText(query.error)

  return (
    <Screen>
      <PageHeader
        title="抢单大厅"
        note={hall?.testMode ? '测试环境 · 免实名' : '自由抢单 · 完工即结算'}
      >
        {hall ? <Text className="font-semibold text-brand">可抢 {available.length} 单</Text> : null}
      </PageHeader>
      <FlatList
        data={grabList(available, type, sortKey, own.position)}
        keyExtractor={({ id }) => String(id)}
        refreshControl={<RefreshControl {...pull} />}
        contentContainerStyle={{ paddingBottom: CAREGIVER_CONTENT_BOTTOM_PADDING }}
        ListHeaderComponent={
          <View className="gap-2">
            <StatusBanner tip={grabTip(isCaregiver, hall)} />
            <View className="mx-4 mt-1">
              <Tabs tabs={SORTS} value={sortKey} onChange={setSortKey} />
            </View>
            {types.length > 0 && (
              <Chips
                scroll
                label="服务类型"
                choices={[{ key: ALL_TYPES, label: '全部类型' }, ...types]}
                value={type}
                onChange={setType}
              />
            )}
          </View>
        }
        ListEmptyComponent={
          failure ? (
            <ErrorView text={failure} retryLabel="刷新一下" onRetry={pull.onRefresh} />
          ) : hall ? (
            <NoOpenOrders hall={hall} text="暂无可抢工单，请稍后再来">
              <Button label="刷新一下" busy={pull.refreshing} onPress={pull.onRefresh} />
            </NoOpenOrders>
          ) : (
            <LoadingView text="加载中…" />
          )
        }
        renderItem={({ item: order }) => (
          <OrderCard
            order={order}
            texts={{ ...fullTexts(order), address: grabAddress(order) }}
            head={newIds.has(order.id) && <NewMark />}
            distance={
              order.distance ? (
                <DistanceText text={order.distance} />
              ) : (
                <Distance order={order} own={own} />
              )
            }
            secondary={
              <Button
                kind="soft"
                label="查看"
                onPress={() => router.push('/caregiver/order-execute', { id: order.id })}
              />
            }
            primary={<Button {...grabButton(order)} />}
          />
        )}
      />
    </Screen>
  )
}
