import { useMutation } from '@tanstack/react-query'
import { useState } from 'react'
import { ScrollView } from 'react-native'
import { Alert } from '@/core/dialogs/dialog-bus'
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
  const { data, isError } = useScreenQuery({ ...familyPayMethods, enabled: ready })
  const [isAdding, setAdding] = useState(false)
  const defaultChange = useMutation({ mutationFn: makeDefaultPayMethod })
  const removal = useMutation({ mutationFn: deletePayMethod })
  const methods = data ?? (isError ? [] : undefined)

  const handleDelete = ({ id, label }: FamilyPayMethod) =>
    Alert.alert('解绑确认', `确定解绑「${label}」吗？`, [
      { text: '取消', style: 'cancel' },
      { text: '解绑', style: 'destructive', onPress: () => removal.mutate(id) },
    ])

  if (!ready) return <Screen />
  return (
    <Screen safeAreaEdges={['top', 'left', 'right']}>
      <PageHeader title="支付方式" />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        <PageNote>
          银行卡 / 微信 / 支付宝均可绑定，账号信息脱敏展示，仅用于服务与商城订单支付
        </PageNote>
        {methods ? null : <SkeletonCards />}
        {methods?.length === 0 ? <EmptyView icon="credit-card" text="还未绑定支付方式" /> : null}
        {methods?.map((method) => (
          <PayMethodCard
            key={method.id}
            method={method}
            onMakeDefault={() => defaultChange.mutate(method.id)}
            onDelete={() => handleDelete(method)}
          />
        ))}
      </ScrollView>
      <BottomBar>
        <Button label="+ 添加支付方式" onPress={() => setAdding(true)} />
      </BottomBar>
      {isAdding ? (
        <PayMethodForm isFirst={methods?.length === 0} onClose={() => setAdding(false)} />
      ) : null}
    </Screen>
  )
}
