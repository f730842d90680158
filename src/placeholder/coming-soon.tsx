import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'

export function ComingSoon() {
  return (
    <View className="flex-1 items-center justify-center gap-3 px-8 pb-24">
      <Icon name="seedling" size={40} tone="brand" />
      <Text className="text-title font-bold">敬请期待</Text>
      <Text className="text-center text-muted">这个页面正在建设中</Text>
    </View>
  )
}
