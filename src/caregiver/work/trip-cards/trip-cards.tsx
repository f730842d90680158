import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { ServiceEntry } from '@/support/service-entry'
import type { CaregiverOrder } from '../caregiver-order'
import { AddressCard } from './address-card'
import { BookingCard } from './booking-card'
import { HealthCard } from './health-card'
import { ItemsCard, OvertimeCard, ToolsCard } from './work-cards'

/** All that a caregiver needs to know to reach the elder and to serve. */
export function TripCards({ order }: { order: CaregiverOrder }) {
  return (
    <View className="gap-3">
      <AddressCard order={order} />
      <HealthCard order={order} />
      <ToolsCard order={order} />
      <ItemsCard order={order} />
      <BookingCard order={order} />
      <OvertimeCard order={order} />
      <ServiceEntry
        role="caregiver"
        label="联系客服"
        contextTitle={`订单 ${order.order_no}`}
        prefill={`我想咨询订单 ${order.order_no} 的相关问题`}
        convScene="order"
        serviceItem={order.items_snapshot?.[0]}
        className="h-12 flex-row items-center justify-center gap-2 rounded-full border border-brand bg-surface"
      >
        <Icon name="headset" tone="brand" size={18} />
        <Text className="text-lead font-semibold text-brand">联系客服</Text>
      </ServiceEntry>
    </View>
  )
}
