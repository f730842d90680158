import { ScrollView } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { BottomBar } from '@/core/ui/bottom-bar'
import { Button } from '@/core/ui/button'
import { Screen } from '@/core/ui/screen'
import { EmptyView } from '@/core/ui/state-views'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import {
  ComplianceCard,
  HeadCard,
  ItemsCard,
  ReviewCard,
  SignOffsCard,
  VersionsCard,
} from './plan-cards'
import { familyPlan } from './plan-requests'

const PARAMS = { id: asId }

export function FamilyCarePlanDetailScreen() {
  const { ready } = useRequireAuth('family')
  const router = useSafeRouter()
  const { id } = useSafeSearchParams(PARAMS)
  const query = useScreenQuery({ ...familyPlan(id), enabled: ready })
  const isWaiting = query.data?.status === 'pending_confirm'

  if (!ready) return <Screen />
  return (
    <Screen safeAreaEdges={isWaiting ? ['top', 'left', 'right'] : undefined}>
      <PageHeader
        title={query.data === null ? '护理计划' : '计划详情'}
        fallback="/family/care-plans"
      />
      <ScrollView tabIndex={0} contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        <QueryView query={query}>
          {(plan) =>
            plan ? (
              <>
                <HeadCard plan={plan} />
                <ReviewCard plan={plan} />
                <ComplianceCard plan={plan} />
                <ItemsCard plan={plan} />
                <SignOffsCard plan={plan} />
                <VersionsCard plan={plan} />
              </>
            ) : (
              <EmptyView icon="file-circle-question" text="护理计划不存在或已被移除" />
            )
          }
        </QueryView>
      </ScrollView>
      {isWaiting ? (
        <BottomBar>
          <Button
            icon="signature"
            label="签字确认本计划"
            onPress={() => router.push('/family/care-plan-sign', { id })}
          />
        </BottomBar>
      ) : null}
    </Screen>
  )
}
