import { useState } from 'react'
import { ScrollView } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { BottomBar } from '@/core/ui/bottom-bar'
import { Button } from '@/core/ui/button'
import { PageNote } from '@/core/ui/page-note'
import { Screen } from '@/core/ui/screen'
import { EmptyView, SkeletonCards } from '@/core/ui/state-views'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import type { FamilyPayMethod } from '../pay-method'
import { PayMethodCard } from './pay-method-card'
import { PayMethodForm } from './pay-method-form'
import { deletePayMethod, familyPayMethods, makeDefaultPayMethod } from './pay-method-requests'

/** The cards and accounts that the family has saved. */
export function FamilyPayMethodsScreen() {
  const { ready } = useRequireAuth('family')
  const query = useScreenQuery({ ...familyPayMethods, enabled: ready })
  const [isAdding, setAdding] = useState(false)
  const makeDefault = useAction(makeDefaultPayMethod)
  const remove = useAction(({ id }: FamilyPayMethod) => deletePayMethod(id), {
    confirm: ({ label }) => ({
      title: '解绑确认',
      text: `确定解绑「${label}」吗？`,
      yes: '解绑',
      danger: true,
    }),
  })

  if (!ready) return <Screen />
  return (
    <Screen safeAreaEdges={['top', 'left', 'right']}>
      <PageHeader title="支付方式" />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        <PageNote>
          银行卡 / 微信 / 支付宝均可绑定，账号信息脱敏展示，仅用于服务与商城订单支付
        </PageNote>
        <QueryView query={query} loading={<SkeletonCards />}>
          {(methods) =>
            methods.length === 0 ? (
              <EmptyView icon="credit-card" text="还未绑定支付方式" />
            ) : (
              methods.map((method) => (
                <PayMethodCard
                  key={method.id}
                  method={method}
                  onMakeDefault={() => makeDefault.run(method.id)}
                  onDelete={() => remove.run(method)}
                />
              ))
            )
          }
        </QueryView>
      </ScrollView>
      <BottomBar>
        {/* The button waits for the list, which tells whether a new one is the first, and so the
            default. */}
        <Button label="+ 添加支付方式" disabled={!query.data} onPress={() => setAdding(true)} />
      </BottomBar>
      {isAdding ? (
        <PayMethodForm isFirst={query.data?.length === 0} onClose={() => setAdding(false)} />
      ) : null}
    </Screen>
  )
}
