import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Chevron } from '@/core/ui/row'
import { SmartImage } from '@/core/ui/smart-image'
import { StatusPill } from '@/core/ui/status-pill'
import { Strip } from '@/core/ui/strip'
import { Text } from '@/core/ui/text'
import type { PeriodicOrder } from '@/domain/orders/service-order'
import { periodicCard } from './periodic-rules'

const CARD_WIDTH = 300

/**
 * Shows the services of a period side by side, above the other orders, whose list holds them as
 * well.
 */
export function PeriodicOrders({ orders }: { orders: PeriodicOrder[] }) {
  return (
    <View className="gap-2">
      <View className="flex-row items-center gap-2">
        <Icon name="repeat" tone="brand" size={15} />
        <Text role="heading" className="font-bold">
          包月订单
        </Text>
        <View className="rounded-full bg-line px-2">
          <Text className="text-caption font-semibold text-brand">{orders.length}</Text>
        </View>
      </View>
      <Strip className="-mx-4" contentContainerClassName="gap-3 px-4 pb-1">
        {orders.map((order) => (
          <View key={order.id} style={{ width: CARD_WIDTH }}>
            <PeriodicCard order={order} />
          </View>
        ))}
      </Strip>
    </View>
  )
}

function PeriodicCard({ order }: { order: PeriodicOrder }) {
  const router = useSafeRouter()
  const { name, period, services, total, left, status, picture } = periodicCard(order)
  return (
    <Card
      label={`${name}，${status.text}，${period}，剩余 ${left}/${total}次，查看详情`}
      onPress={() => router.push('/family/order-detail', { id: order.id })}
      className="flex-row gap-3"
    >
      {picture ? (
        <SmartImage uri={picture} className="size-14 rounded-xl" />
      ) : (
        <View className="size-14 items-center justify-center rounded-xl bg-brand-soft">
          <Icon name="repeat" tone="brand" size={20} />
        </View>
      )}
      <View className="flex-1 gap-1">
        <View className="flex-row items-center gap-2">
          <Text className="flex-1 font-bold">{name}</Text>
          <StatusPill status={status} />
        </View>
        <Text className="text-caption text-muted">{period}</Text>
        <Text numberOfLines={1} className="text-caption text-muted">
          服务项目：{services}
        </Text>
        <View className="flex-row items-center justify-between">
          <Text className="text-caption text-muted">
            剩余 <Text className="text-title font-bold text-brand">{left}</Text>/{total}次
          </Text>
          <View className="flex-row items-center gap-1">
            <Text className="text-caption font-semibold text-brand">查看详情</Text>
            <Chevron />
          </View>
        </View>
      </View>
    </Card>
  )
}
