import { useState } from 'react'
import { FlatList, View } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { PageNote } from '@/core/ui/page-note'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Screen } from '@/core/ui/screen'
import { EmptyView } from '@/core/ui/state-views'
import { StatusPill } from '@/core/ui/status-pill'
import { MonthBar } from '@/domain/care-plans/month-bar'
import { curMonthStr } from '@/domain/care-plans/plan-month'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { PlanCard } from './plan-card'
import { caregiverPlans } from './plan-requests'

/** Month by month, the plans of the elders whom the caregiver has served. */
export function CgCarePlansScreen() {
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  const [month, setMonth] = useState(curMonthStr)
  const plans = useScreenQuery({ ...caregiverPlans(month), enabled: ready })
  const pull = usePull(plans)
  if (!ready) return <Screen />

  return (
    <Screen>
      <PageHeader title="护理计划">
        <StatusPill status="只读" />
      </PageHeader>
      <View className="gap-3 px-4 pt-1 pb-2">
        <PageNote>
          按计划内项目频次与时长提供服务；计划由平台制定、家属签字确认，护理端不可修改
        </PageNote>
        <MonthBar month={month} onChange={setMonth} />
      </View>
      <FlatList
        data={plans.data}
        keyExtractor={({ id }) => String(id)}
        renderItem={({ item }) => <PlanCard plan={item} />}
        contentContainerClassName="gap-3 px-4 pt-1 pb-8"
        refreshControl={<RefreshControl {...pull} />}
        ListEmptyComponent={
          <QueryView query={plans}>
            {() => (
              <EmptyView
                icon="clipboard-list"
                text={`${month} 暂无护理计划`}
                hint="你承接过服务的老人本月尚无已确认的护理计划"
              />
            )}
          </QueryView>
        }
      />
    </Screen>
  )
}
