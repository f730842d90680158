import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { PageNote } from '@/core/ui/page-note'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Chevron } from '@/core/ui/row'
import { Screen } from '@/core/ui/screen'
import { EmptyView, SkeletonCards } from '@/core/ui/state-views'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { type CarePlan, elderLine, planHours, planStatusMeta } from '@/domain/care-plans/care-plan'
import { MonthBar } from '@/domain/care-plans/month-bar'
import { curMonthStr } from '@/domain/care-plans/plan-month'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { Figure } from './figure'
import { familyPlans } from './plan-requests'

const isWaiting = ({ status }: CarePlan) => status === 'pending_confirm'

/** Month by month, the plans of the family's elders. */
export function FamilyCarePlansScreen() {
  const { ready } = useRequireAuth('family')
  const [month, setMonth] = useState(curMonthStr)
  const query = useScreenQuery({ ...familyPlans(month), enabled: ready })
  const pull = usePull(query)
  const waiting = query.data?.filter(isWaiting).length

  if (!ready) return <Screen />
  return (
    <Screen>
      <PageHeader title="护理计划" />
      <ScrollView
        contentContainerClassName="gap-3 px-4 pt-2 pb-8"
        refreshControl={<RefreshControl {...pull} />}
      >
        <PageNote>
          依据《长期护理保险服务管理文书（2026年版）》，护理计划需家属签字确认后方可执行；合规标准为示例规则，以当地医保政策为准
        </PageNote>
        <MonthBar month={month} onChange={setMonth} />
        {waiting ? (
          <View className="flex-row items-center gap-2.5 rounded-xl bg-warning-soft px-4 py-3">
            <Icon name="triangle-exclamation" tone="warning" />
            <Text className="flex-1 font-semibold text-warning">
              {waiting} 份计划待你签字确认，确认后护理服务方可按计划执行
            </Text>
          </View>
        ) : null}
        <QueryView query={query} loading={<SkeletonCards count={2} />}>
          {(plans) =>
            plans.length === 0 ? (
              <EmptyView
                icon="clipboard-list"
                text={`${month} 暂无护理计划`}
                hint="平台制定本月护理计划后将在此展示，制定完成后需你签字确认"
              />
            ) : (
              plans.map((plan) => <PlanRow key={plan.id} plan={plan} />)
            )
          }
        </QueryView>
      </ScrollView>
    </Screen>
  )
}

function PlanRow({ plan }: { plan: CarePlan }) {
  const router = useSafeRouter()
  const name = plan.elderName || '老人档案'
  const status = planStatusMeta(plan.status)
  return (
    <Card
      label={`${name}，${status.text}`}
      onPress={() => router.push('/family/care-plan-detail', { id: plan.id })}
      className={`gap-3 border-[1.5px] ${isWaiting(plan) ? 'border-warning' : 'border-transparent'}`}
    >
      <View className="flex-row items-center gap-3">
        <View className="size-11 items-center justify-center rounded-full bg-brand-soft">
          <Icon name="user" tone="brand" size={18} />
        </View>
        <View className="min-w-0 flex-1">
          <Text className="text-lead font-bold">{name}</Text>
          <Text className="text-caption text-muted">{elderLine(plan)}</Text>
        </View>
        <StatusPill status={status} />
      </View>
      <View className="flex-row justify-between gap-2">
        <Figure whole value={plan.totalTimes} unit=" 次/月" caption="计划总次数" />
        <Figure whole value={planHours(plan.totalHours)} unit=" 小时" caption="计划总时长" />
        <Figure
          value={plan.progressRate}
          unit=" %"
          caption={`执行进度 ${plan.executedTimes}/${plan.totalTimes} 次`}
        />
      </View>
      <View className="flex-row items-center gap-1.5 border-t border-line pt-3">
        <Text className="flex-1 text-caption text-muted">
          制定：{plan.createdByName || '平台'} · 版本 v{plan.version}
        </Text>
        {isWaiting(plan) ? <Text className="font-bold text-warning">去签字确认</Text> : null}
        <Chevron tone={isWaiting(plan) ? 'warning' : 'muted'} />
      </View>
    </Card>
  )
}
