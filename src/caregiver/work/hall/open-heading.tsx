import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Press } from '@/core/ui/press'
import { Chevron } from '@/core/ui/row'
import { Text } from '@/core/ui/text'

/** Stands between her own visits and the open orders, and leads to where those can be sorted. */
export function OpenHeading({ count }: { count: number }) {
  const router = useSafeRouter()
  return (
    <View className="mx-4 mt-3 -mb-2 flex-row items-center justify-between">
      <Text role="heading" className="text-lead font-bold">
        可抢工单 {count} 单
      </Text>
      <Press
        onPress={() => router.push('/caregiver/grab-hall')}
        className="flex-row items-center gap-1"
      >
        <Text className="font-semibold text-brand">按距离或收入挑选</Text>
        <Chevron tone="brand" />
      </Press>
    </View>
  )
}
