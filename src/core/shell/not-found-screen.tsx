import { usePathname } from 'expo-router'
import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'

export function NotFoundScreen() {
  const path = usePathname()
  const router = useSafeRouter()
  return (
    <View className="flex-1 items-center justify-center bg-page px-6 py-12">
      <View className="mb-5 h-24 w-24 items-center justify-center rounded-full bg-line">
        <Icon name="compass" tone="brand" size={44} />
      </View>
      <Text role="heading" aria-level={1} className="text-title font-bold">
        页面不存在
      </Text>
      <Text className="mt-2 text-center text-body text-muted">
        你访问的路径未注册或已迁移{'\n'}
        <Text className="text-caption text-muted">{path || '未知路径'}</Text>
      </Text>
      <View className="mt-6 w-40">
        <Button label="返回首页" onPress={() => router.replace('/')} />
      </View>
    </View>
  )
}
