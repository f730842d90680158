import { View } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Row, Rows } from '@/core/ui/row'
import { Text } from '@/core/ui/text'
import type { VisitLeftBehind } from '@/domain/elders/service-address'
import { visitsLeftBehind } from './address-requests'

/**
 * Names the visits that still go to the address as it was, with the way to each: nobody else calls
 * them off, and a caregiver would stand at a door behind which the elder lives no more.
 */
export function VisitsLeftBehind() {
  const query = useScreenQuery(visitsLeftBehind)
  return (
    <QueryView inline query={query} loading={null}>
      {(visits) => (visits.length > 0 ? <Visits visits={visits} /> : null)}
    </QueryView>
  )
}

function Visits({ visits }: { visits: VisitLeftBehind[] }) {
  const router = useSafeRouter()
  return (
    <View className="gap-2">
      <View role="alert" className="gap-1">
        <Text className="text-lead font-bold">以下服务仍按原地址上门</Text>
        <Text className="text-muted">如老人已搬离，请点开订单取消，再按新地址重新预约</Text>
      </View>
      <Rows>
        {visits.map((visit) => (
          <Row
            key={visit.id}
            title={visit.title}
            text={[visit.scheduled_date, visit.scheduled_time, whatFollows(visit)]
              .filter(Boolean)
              .join(' ')}
            onPress={() => router.push('/family/order-detail', { id: visit.id })}
          />
        ))}
      </Rows>
    </View>
  )
}

function whatFollows({ cancel_requested, later_door }: VisitLeftBehind) {
  if (cancel_requested) return '取消审核中'
  return later_door && `仅本次到原地址，之后的服务将到「${later_door}」上门`
}
