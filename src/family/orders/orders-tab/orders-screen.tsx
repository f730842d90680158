import { View } from 'react-native'
import { lazyPart } from '@/core/ui/lazy-part'

/** A tab and a screen of its own: written here directly, it would be part of every first load. */
export const FamilyOrdersScreen = lazyPart(
  async () => (await import('../order-screens')).OrdersPage,
  <View className="flex-1 bg-page" />,
)
