import { View } from 'react-native'
import { OrderServiceEntry } from '@/support/service-entry'
import type { CaregiverOrder } from '../caregiver-order'
import { BookingCard } from './booking-card'
import { HealthCard } from './health-card'
import { ServicePlaceCard } from './service-place-card'
import { ItemsCard, OvertimeCard, ToolsCard } from './work-cards'

/** All that a caregiver needs to know to reach the elder and to serve. */
export function TripCards({ order }: { order: CaregiverOrder }) {
  return (
    <View className="gap-3">
      <ServicePlaceCard order={order} />
      <HealthCard order={order} />
      <ToolsCard order={order} />
      <ItemsCard order={order} />
      <BookingCard order={order} />
      <OvertimeCard order={order} />
      <OrderServiceEntry role="caregiver" order={order} />
    </View>
  )
}
