import { View } from 'react-native'
import { lazyPart } from '@/core/ui/lazy-part'

/** A tab and a screen of its own: written here directly, it would be part of every first load. */
export const FamilyNotificationsScreen = lazyPart(
  async () => (await import('../order-screens')).NotificationsPage,
  <View className="flex-1 bg-page" />,
)
