import { FlatList, View } from 'react-native'
import { safeArray } from '@/core/format/safe'
import { QueryView } from '@/core/query/query-view'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Card } from '@/core/ui/card'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Screen } from '@/core/ui/screen'
import { Skeleton, SkeletonCards } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { BalanceCard } from './balance-card'
import type { Adjustment, Withdrawal } from './earnings-records'
import { caregiverEarnings, withdrawRule } from './earnings-requests'
import { figuresOf, withdrawGate } from './earnings-rules'
import { AdjustmentCard, SettlementCard, WithdrawalCard } from './record-cards'
import { useWithdrawal } from './use-withdrawal'
import { WithdrawSheet } from './withdraw-sheet'

/** What the caregiver has earned and withdrawn, and the way to withdraw more. */
export function CgEarningsScreen() {
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  return ready ? <Earnings /> : <Screen />
}

function Earnings() {
  const query = useScreenQuery(caregiverEarnings)
  const rule = useScreenQuery(withdrawRule)
  const pull = usePull(query, rule)
  const settlements = safeArray(query.data?.settlements)
  const figures = figuresOf(query.data ?? {})
  const gate = withdrawGate(figures.available, rule.data)
  const flow = useWithdrawal(figures.available)

  return (
    <Screen>
      <PageHeader title="我的收入" />
      <FlatList
        data={settlements}
        keyExtractor={({ id }) => String(id)}
        renderItem={({ item }) => <SettlementCard settlement={item} />}
        contentContainerClassName="gap-3 px-4 pt-2 pb-8"
        refreshControl={<RefreshControl {...pull} />}
        ListHeaderComponent={
          <QueryView query={query} loading={<EarningsSkeleton />}>
            {() => (
              <View className="gap-3">
                <BalanceCard
                  figures={figures}
                  gate={gate}
                  busy={flow.isOpening}
                  onWithdraw={flow.open}
                />
                {/* A missing rule stops nobody from asking for a withdrawal: the server knows the
                    days. */}
                <QueryView inline query={rule} loading={null} failure="提现日期规则加载失败">
                  {() => null}
                </QueryView>
                <Heading title="履约收入结算记录" note={`累计完工 ${figures.served} 单`} />
                {settlements.length === 0 ? <Nothing text="暂无结算记录，完工即自动结算" /> : null}
              </View>
            )}
          </QueryView>
        }
        ListFooterComponent={
          query.data ? (
            <View className="gap-3">
              <Adjustments adjustments={safeArray(query.data.adjustments)} />
              <Withdrawals withdrawals={safeArray(query.data.withdrawals)} />
            </View>
          ) : null
        }
      />
      <WithdrawSheet flow={flow} figures={figures} gate={gate} />
    </Screen>
  )
}

/** The corrections that make the records above add up to the income on the balance's card. */
function Adjustments({ adjustments }: { adjustments: Adjustment[] }) {
  if (adjustments.length === 0) return null
  return (
    <View className="gap-3">
      <Heading title="余额调整记录" />
      {adjustments.map((adjustment) => (
        <AdjustmentCard key={adjustment.id} adjustment={adjustment} />
      ))}
    </View>
  )
}

function Withdrawals({ withdrawals }: { withdrawals: Withdrawal[] }) {
  return (
    <View className="gap-3">
      <Heading title="提现记录" />
      {withdrawals.length === 0 ? <Nothing text="暂无提现记录" /> : null}
      {withdrawals.map((withdrawal) => (
        <WithdrawalCard key={withdrawal.id} withdrawal={withdrawal} />
      ))}
    </View>
  )
}

function Heading({ title, note }: { title: string; note?: string }) {
  return (
    <View className="flex-row items-center justify-between pt-3">
      <Text role="heading" className="text-lead font-bold">
        {title}
      </Text>
      {note ? <Text className="text-caption text-muted">{note}</Text> : null}
    </View>
  )
}

const Nothing = ({ text }: { text: string }) => (
  <Card>
    <Text className="py-4 text-center text-muted">{text}</Text>
  </Card>
)

const EarningsSkeleton = () => (
  <View className="gap-3">
    <Skeleton className="h-[232px] w-full" />
    <Skeleton className="mt-3 h-6 w-2/5" />
    <SkeletonCards />
  </View>
)
