import { View } from 'react-native'
import { asFlag } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'

const PARAMS = { expired: asFlag }

/** Tells on a login page why the user is there, when an expired login has led to it. */
export function ExpiredNotice() {
  const { expired } = useSafeSearchParams(PARAMS)
  if (!expired) return null
  return (
    <View role="alert" className="flex-row items-center gap-2 rounded-xl bg-warning-soft px-4 py-3">
      <Icon name="clock" tone="warning" />
      <Text className="shrink text-warning">登录已过期，请重新登录</Text>
    </View>
  )
}
