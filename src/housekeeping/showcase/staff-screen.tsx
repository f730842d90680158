import { ScrollView, View } from 'react-native'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Screen } from '@/core/ui/screen'
import { EmptyView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { useCityId, useIsCitySettled } from '@/device/city/service-city'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { showcaseStaff } from './showcase-requests'
import { EnteredMark, LoadingScreen, NotShown, Portrait, ServiceTags } from './staff-parts'
import type { HousekeepingStaffProfile } from './staff-profile'

/** The housekeepers whom the family's city presents. */
export function FamilyHkStaffScreen() {
  const { ready } = useRequireAuth('family')
  const cityId = useCityId()
  const isSettled = useIsCitySettled()
  const query = useScreenQuery({ ...showcaseStaff(cityId), enabled: ready && isSettled })
  const pull = usePull(query)
  const { data: listed = [], error } = query

  if (!ready || query.isPending) return <LoadingScreen />
  return (
    <Screen>
      <PageHeader title="家政服务人员" fallback="/family/housekeeping" />
      <ScrollView
        contentContainerClassName="px-4 pt-2 pb-8"
        refreshControl={<RefreshControl {...pull} />}
      >
        {listed.length > 0 ? (
          <View className="-m-1.5 flex-row flex-wrap">
            {listed.map((staff) => (
              <View key={staff.id} className="w-1/2 p-1.5">
                <StaffCard staff={staff} />
              </View>
            ))}
          </View>
        ) : error ? (
          <NotShown query={query} />
        ) : (
          <EmptyView icon="users" text="该城市暂未上架家政服务人员" hint="敬请期待" />
        )}
      </ScrollView>
    </Screen>
  )
}

function StaffCard({ staff }: { staff: HousekeepingStaffProfile }) {
  const router = useSafeRouter()
  const { id, name, serviceArea, rating = null, ordersDone = null } = staff
  return (
    <Card flush fills onPress={() => router.push('/family/hk-staff-detail', { id })}>
      <View className="aspect-square">
        <Portrait uri={staff.avatar} />
        {staff.ratingManual || staff.ordersManual ? (
          <View className="absolute top-2 left-2">
            <EnteredMark />
          </View>
        ) : null}
      </View>
      <View className="grow gap-1.5 p-3">
        <Text className="text-lead font-semibold">{name}</Text>
        <ServiceTags names={staff.serviceItems?.slice(0, 3)} />
        {serviceArea ? (
          <Text numberOfLines={1} className="text-caption text-muted">
            {serviceArea}
          </Text>
        ) : null}
        <View className="mt-auto flex-row flex-wrap items-center gap-x-2">
          {rating === null ? (
            <Text className="text-caption text-muted">暂无评分</Text>
          ) : (
            <View className="flex-row items-center gap-1">
              <Icon name="star" tone="warning" size={13} />
              <Text className="font-semibold">{rating.toFixed(1)}</Text>
            </View>
          )}
          {ordersDone === null ? null : (
            <Text className="text-caption text-muted">{`已服务 ${ordersDone} 单`}</Text>
          )}
        </View>
        <View className="flex-row items-center gap-1">
          <Text className="font-medium text-brand">查看详情</Text>
          <Icon name="chevron-right" tone="brand" size={12} />
        </View>
      </View>
    </Card>
  )
}
