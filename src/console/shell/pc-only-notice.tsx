import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'

export function PcOnlyNotice() {
  return (
    <View className="flex-1 items-center justify-center gap-2 bg-page px-6 pb-16">
      <View className="mb-4 h-20 w-20 items-center justify-center rounded-3xl bg-brand">
        <Icon name="desktop" tone="surface" size={34} />
      </View>
      <Text role="heading" className="mb-1 text-title font-bold">
        管理后台仅限电脑端使用
      </Text>
      <Text className="text-center text-muted">请在电脑浏览器中访问本地址进行管理操作。</Text>
      <Text className="text-center text-muted">家属服务与护理员接单请使用对应的手机端 App。</Text>
    </View>
  )
}
