import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Row, Rows } from '@/core/ui/row'
import { Text } from '@/core/ui/text'
import type { VisitLeftBehind } from '@/domain/elders/service-address'

/**
 * Names the visits that still go to the address as it was, with the way to each: nobody else calls
 * them off, and a caregiver would stand at a door behind which the elder lives no more.
 */
export function VisitsLeftBehind({ visits }: { visits: VisitLeftBehind[] }) {
  const router = useSafeRouter()
  if (visits.length === 0) return null
  return (
    <View className="gap-2">
      <View role="alert" className="gap-1">
        <Text className="text-lead font-bold">以下服务仍按原地址上门</Text>
        <Text className="text-muted">如老人已搬离，请点开订单取消，再按新地址重新预约</Text>
      </View>
      <Rows>
        {visits.map(({ id, title, scheduled_date, scheduled_time }) => (
          <Row
            key={id}
            title={title}
            text={[scheduled_date, scheduled_time].filter(Boolean).join(' ')}
            onPress={() => router.push('/family/order-detail', { id })}
          />
        ))}
      </Rows>
    </View>
  )
}
