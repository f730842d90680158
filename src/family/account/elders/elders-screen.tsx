import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { PageNote } from '@/core/ui/page-note'
import { Screen } from '@/core/ui/screen'
import { EmptyView, SkeletonCards } from '@/core/ui/state-views'
import type { ElderRecord } from '@/domain/elders/elder-record'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { ElderCard } from './elder-card'
import { ElderEditor } from './elder-editor'
import { familyElders } from './elder-requests'

/** The health records of those whom the family cares for. */
export function FamilyEldersScreen() {
  const { ready } = useRequireAuth('family')
  const router = useSafeRouter()
  const query = useScreenQuery({ ...familyElders, enabled: ready })
  const [editing, setEditing] = useState<ElderRecord | 'new' | null>(null)
  const openAdd = () => setEditing('new')

  if (!ready) return <Screen />
  return (
    <Screen>
      <PageHeader title="老人健康档案" action={{ label: '+ 建档', onPress: openAdd }} />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        <PageNote>
          档案全国通用，下单后随订单同步给上门护理员与平台；先填必填项即可建档，其余可稍后补充
        </PageNote>
        <QueryView query={query} loading={<SkeletonCards count={2} />}>
          {(elders) =>
            elders.length === 0 ? (
              <EmptyView icon="heart" text="暂无档案，点击右上角建档">
                <View className="w-48">
                  <Button label="建立健康档案" onPress={openAdd} />
                </View>
              </EmptyView>
            ) : (
              elders.map((elder) => (
                <ElderCard
                  key={elder.id}
                  elder={elder}
                  onEdit={() => setEditing(elder)}
                  onAssess={() =>
                    router.push('/family/assessments', { elderId: elder.id, elderName: elder.name })
                  }
                />
              ))
            )
          }
        </QueryView>
      </ScrollView>
      {editing ? (
        <ElderEditor
          key={editing === 'new' ? editing : editing.id}
          elder={editing === 'new' ? undefined : editing}
          onClose={() => setEditing(null)}
        />
      ) : null}
    </Screen>
  )
}
