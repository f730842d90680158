import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Press } from '@/core/ui/press'
import { Screen } from '@/core/ui/screen'
import { EmptyView, LoadingView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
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

  return (
    <Screen>
      <PageHeader title="服务评价" />
      <View role="tablist" className="mx-4 mt-1 mb-2 flex-row rounded-full bg-surface p-1">
        {(Object.keys(TABS) as Tab[]).map((key) => (
          <Press
            key={key}
            role="tab"
            aria-selected={key === tab}
            onPress={() => setTab(key)}
            className={`flex-1 items-center justify-center rounded-full ${
              key === tab ? 'bg-brand' : ''
            }`}
          >
            <Text className={key === tab ? 'font-semibold text-surface' : 'text-muted'}>
              {TABS[key].label + (orders[key].length ? `(${orders[key].length})` : '')}
            </Text>
          </Press>
        ))}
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
