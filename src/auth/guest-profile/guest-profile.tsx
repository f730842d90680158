import { View } from 'react-native'
import { lazyPart } from '@/core/ui/lazy-part'

/** The tab "我的" of both apps for a visitor without a login. */
export const GuestProfile = lazyPart(
  async () => (await import('./guest-page')).GuestPage,
  <View className="flex-1 bg-page" />,
)
