import { View } from 'react-native'
import type { AppRole } from '@/core/logins/saved-logins'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { loginPageOf } from './use-auth-gate'

type Props = { role?: AppRole; icon?: IconName; title?: string; desc?: string }

/** Shows a tab to a visitor without a login, in place of its content. */
export function GuestGate({
  role = 'family',
  icon = 'user-lock',
  title = '登录后查看',
  desc = '登录后可查看完整内容',
}: Props) {
  const router = useSafeRouter()
  return (
    <View className="flex-1 items-center justify-center gap-3 px-8">
      <View className="mb-2 h-20 w-20 items-center justify-center rounded-full bg-line">
        <Icon name={icon} size={32} tone="brand" />
      </View>
      <Text className="text-center text-title font-semibold">{title}</Text>
      <Text className="text-center text-muted">{desc}</Text>
      <View className="mt-3 w-48">
        <Button label="去登录" onPress={() => router.push(loginPageOf(role))} />
      </View>
    </View>
  )
}
