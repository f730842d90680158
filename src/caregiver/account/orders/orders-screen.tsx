import { useIsFocused } from 'expo-router'
import { useEffect, useRef, useState } from 'react'
import { type FlatList, View } from 'react-native'
import { usePagedQuery } from '@/core/query/use-paged-query'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { getOrderStatusInfo, ORDER_STATUS_FILTERS } from '@/core/status/status'
import { Chips } from '@/core/ui/chips'
import { PagedList } from '@/core/ui/paged-list'
import { Screen } from '@/core/ui/screen'
import { EmptyView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { reportCaregiverLocation } from '@/device/location/location-api'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import type { CaregiverOrder } from '../../work/caregiver-order'
import { CaregiverScreen } from '../../work/shell/caregiver-screen'
import { onCaregiverTabReselect } from '../../work/shell/tab-reselect'
import { type OrderFilter, ownOrders } from './order-requests'
import { OwnOrderCard } from './own-order-card'

/**
 * The hall's blocks have words of their own for three of the filters. An order waits for her visit
 * for days, and between her arrival and the start for minutes.
 */
const LINKED = new Map<unknown, OrderFilter>([
  ['pending', 'pending_visit'],
  ['serving', 'in_service'],
  ['done', 'completed'],
])

const PARAMS = { status: (value: unknown) => LINKED.get(value) ?? 'all' }

/** The tab "派单": the caregiver's own orders. */
export function CgOrdersScreen() {
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  const { status } = useSafeSearchParams(PARAMS)
  return ready ? <Orders key={status} first={status} /> : <Screen />
}

function Orders({ first }: { first: OrderFilter }) {
  const [filter, setFilter] = useState(first)
  const orders = usePagedQuery(ownOrders(filter))
  const list = useRef<FlatList<CaregiverOrder>>(null)
  useEffect(
    () => onCaregiverTabReselect(() => list.current?.scrollToOffset({ offset: 0, animated: true })),
    [],
  )
  const isFocused = useIsFocused()
  useEffect(() => {
    if (isFocused) void reportCaregiverLocation()
  }, [isFocused])

  function choose(key: OrderFilter) {
    if (key === filter) void orders.refetch()
    setFilter(key)
    list.current?.scrollToOffset({ offset: 0, animated: false })
    void reportCaregiverLocation()
  }

  return (
    <CaregiverScreen>
      {/* A link may choose a chip that lies beyond the edge of the screen. */}
      <PageHeader
        isTab
        title="我的订单"
        note={filter === 'all' ? undefined : getOrderStatusInfo({ status: filter })?.text}
      >
        {orders.loaded ? <Text className="text-muted">共 {orders.total} 单</Text> : null}
      </PageHeader>
      <View>
        <Chips
          scroll
          label="订单状态"
          choices={ORDER_STATUS_FILTERS}
          value={filter}
          onChange={choose}
        />
      </View>
      <PagedList
        listRef={list}
        query={orders}
        renderItem={(order) => <OwnOrderCard order={order} />}
        empty={<EmptyView icon="clipboard-list" text="暂无相关订单" />}
      />
    </CaregiverScreen>
  )
}
