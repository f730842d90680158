import { useNavigation } from 'expo-router'
import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { ORDER_STATUS_FILTERS } from '@/core/status/status'
import { Chips } from '@/core/ui/chips'
import { PagedList } from '@/core/ui/paged-list'
import { EmptyView } from '@/core/ui/state-views'
import { useSending } from '@/core/use-sending'
import type { ServiceOrder } from '@/domain/orders/service-order'
import { reviewRoute } from '../order-detail/card-texts'
import { OrderCard } from './order-card'
import { isVirtual } from './order-card-rules'
import type { OrderFilter } from './order-requests'
import { PeriodicOrders } from './periodic-orders'
import { useOrderList } from './use-order-list'
import { openVirtualOrder } from './virtual-order'

type Props = { filter: OrderFilter; onFilter: (filter: OrderFilter) => void }

export function PaidOrders({ filter, onFilter }: Props) {
  const router = useSafeRouter()
  const navigation = useNavigation()
  const { orders, periodic, reviewed } = useOrderList(filter)
  const { send } = useSending()

  const open = (order: ServiceOrder) => {
    if (isVirtual(order))
      void send(() => openVirtualOrder(order, router, () => navigation.isFocused()))
    else router.push(`/orders/${encodeURIComponent(order.order_no)}`)
  }
  return (
    <View className="flex-1">
      <Chips
        scroll
        label="订单状态"
        choices={ORDER_STATUS_FILTERS}
        value={filter}
        onChange={onFilter}
      />
      <PagedList
        query={orders}
        more="button"
        header={periodic.length > 0 ? <PeriodicOrders orders={periodic} /> : undefined}
        empty={<EmptyView icon="clipboard-list" text="暂无订单，去首页叫个服务吧" />}
        renderItem={(order) => (
          <OrderCard
            order={order}
            isReviewed={reviewed.includes(Number(order.id))}
            onOpen={() => open(order)}
            onReview={() => router.push('/review-edit', reviewRoute(order))}
          />
        )}
      />
    </View>
  )
}

// Its list scrolls by itself.
PaidOrders.screenRole = 'list' as const
