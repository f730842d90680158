import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { allOf, type Loadable, QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Screen } from '@/core/ui/screen'
import { EmptyView, LoadingView } from '@/core/ui/state-views'
import { Tabs } from '@/core/ui/tabs'
import { useAuth } from '@/session/auth-context'
import { PageHeader } from '@/session/page-header'
import { CompletedOrderCard } from './completed-order-card'
import { type CompletedOrder, completedOrders, reviewedOrderIds } from './review-requests'

const TABS = {
  pending: { label: '待评价', empty: '暂无待评价的服务' },
  done: { label: '已评价', empty: '还没有评价记录' },
}
type Tab = keyof typeof TABS

/** The completed services: those that wait for a review, and those that have one. */
export function FamilyReviewsScreen() {
  const [tab, setTab] = useState<Tab>('pending')
  const query = useReviewOrders()
  const tabs = (Object.keys(TABS) as Tab[]).map((key) => ({
    key,
    label: TABS[key].label + (query.data?.[key].length ? `(${query.data[key].length})` : ''),
  }))

  return (
    <Screen>
      <PageHeader title="服务评价" />
      <View className="px-4 pb-2">
        <Tabs tabs={tabs} value={tab} onChange={setTab} />
      </View>
      <ScrollView contentContainerClassName="gap-3 px-4 pt-1 pb-8">
        <QueryView query={query} loading={<LoadingView text="加载中…" />}>
          {(orders) =>
            orders[tab].length === 0 ? (
              <EmptyView icon="star" text={TABS[tab].empty} />
            ) : (
              orders[tab].map((order) => (
                <CompletedOrderCard key={order.id} order={order} isReviewed={tab === 'done'} />
              ))
            )
          }
        </QueryView>
      </ScrollView>
    </Screen>
  )
}

/**
 * Joins the orders and the reviews. It takes both answers: without the reviews, a reviewed order
 * would ask for a second one.
 */
function useReviewOrders(): Loadable<Record<Tab, CompletedOrder[]>> {
  const { token, isLoading } = useAuth()
  const enabled = Boolean(token)
  const orders = useScreenQuery({ ...completedOrders, enabled })
  const reviewed = useScreenQuery({ ...reviewedOrderIds, enabled })
  const { data, ...reading } = allOf({ orders, reviewed })
  if (!token && !isLoading) return { ...reading, data: { pending: [], done: [] } }
  const isReviewed = ({ id }: CompletedOrder) => data?.reviewed.includes(Number(id))
  return {
    ...reading,
    data: data && {
      pending: data.orders.filter((order) => !isReviewed(order)),
      done: data.orders.filter(isReviewed),
    },
  }
}
