import { View } from 'react-native'
import { lazyPart } from '@/core/ui/lazy-part'

/**
 * The family's orders, as a tab and as a screen of their own: written here directly, they would be
 * part of every first load.
 */
export const FamilyOrdersScreen = lazyPart(
  async () => (await import('../order-screens')).OrdersPage,
  <View className="flex-1 bg-page" />,
)
