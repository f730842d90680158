import { View } from 'react-native'
import { lazyPart } from '@/core/ui/lazy-part'

/**
 * The notices, as a tab and as a screen of their own: written here directly, they would be part of
 * every first load.
 */
export const FamilyNotificationsScreen = lazyPart(
  async () => (await import('../order-screens')).NotificationsPage,
  <View className="flex-1 bg-page" />,
)
