import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Screen } from '@/core/ui/screen'
import { EmptyView, LoadingView } from '@/core/ui/state-views'
import { Tabs } from '@/core/ui/tabs'
import { useAuth } from '@/session/auth-context'
import { PageHeader } from '@/session/page-header'
import { ReviewCard } from './review-card'
import { completedOrders, reviewedOrderIds } from './review-requests'

const TABS = {
  pending: { label: '待评价', empty: '暂无待评价的服务' },
  done: { label: '已评价', empty: '还没有评价记录' },
}
type Tab = keyof typeof TABS

/** The completed services: those that wait for a review, and those that have one. */
export function FamilyReviewsScreen() {
  const [tab, setTab] = useState<Tab>('pending')
  const { orders, isLoading } = useReviewOrders()
  const shown = orders[tab]
  const tabs = (Object.keys(TABS) as Tab[]).map((key) => ({
    key,
    label: TABS[key].label + (orders[key].length ? `(${orders[key].length})` : ''),
  }))

  return (
    <Screen>
      <PageHeader title="服务评价" />
      <View className="px-4 pb-2">
        <Tabs tabs={tabs} value={tab} onChange={setTab} />
      </View>
      <ScrollView contentContainerClassName="gap-3 px-4 pt-1 pb-8">
        {isLoading ? <LoadingView text="加载中…" /> : null}
        {!isLoading && shown.length === 0 ? <EmptyView icon="star" text={TABS[tab].empty} /> : null}
        {isLoading
          ? null
          : shown.map((order) => (
              <ReviewCard key={order.id} order={order} isReviewed={tab === 'done'} />
            ))}
      </ScrollView>
    </Screen>
  )
}

/** What one of the two reads failed to bring stays as it was. */
function useReviewOrders() {
  const { token, isLoading: isLoginLoading } = useAuth()
  const hasLogin = Boolean(token)
  const orders = useScreenQuery({ ...completedOrders, enabled: hasLogin })
  const hasOrders = hasLogin && orders.data !== undefined
  const reviewed = useScreenQuery({ ...reviewedOrderIds, enabled: hasOrders })
  const isReviewed = ({ id }: { id: number }) => reviewed.data?.includes(Number(id)) ?? false
  // Until both are there, a reviewed order would ask for a second review.
  const isLoading =
    isLoginLoading || (hasLogin && (hasOrders ? reviewed.isPending : orders.isPending))
  const all = isLoading ? [] : (orders.data ?? [])
  return {
    isLoading,
    orders: { pending: all.filter((order) => !isReviewed(order)), done: all.filter(isReviewed) },
  }
}
