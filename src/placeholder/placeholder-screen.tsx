import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { BackButton } from '@/session/back-button'
import { ExpiredNotice } from '@/session/expired-notice'

/** Stands on every path whose screen is not built yet. */
export function PlaceholderScreen() {
  return (
    <Screen>
      <View className="gap-4 px-4 py-2">
        <BackButton />
        <ExpiredNotice />
      </View>
      <View className="flex-1 items-center justify-center gap-3 px-8 pb-24">
        <Icon name="seedling" size={40} tone="brand" />
        <Text className="text-title font-bold">敬请期待</Text>
        <Text className="text-center text-muted">这个页面正在建设中</Text>
      </View>
    </Screen>
  )
}
