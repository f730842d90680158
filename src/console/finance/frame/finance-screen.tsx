import { Fragment, type ReactNode, useEffect, useState } from 'react'
import { View } from 'react-native'
import { ConsolePage, Tabs } from '@/console/kit'
import { useCan, useFinanceCity } from '@/console/shell'
import { asNumber } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { useAuth } from '@/session/auth-context'
import { isRegionAccount } from '../finance-account'
import { FinanceCitySwitcher } from '../finance-city-switcher'
import { useWithdrawals } from '../withdrawals/use-withdrawals'
import { WithdrawalsTab } from '../withdrawals/withdrawals-tab'

type TabKey =
  | 'profit'
  | 'report'
  | 'orders'
  | 'settlements'
  | 'mall'
  | 'refunds'
  | 'withdrawals'
  | 'adminWithdrawals'

/**
 * Each tab reads for itself, so that a failed read fails that tab alone. A body starts afresh with
 * each tab and city: what outlives that, such as a filter or a counter, is a hook called here.
 */
export function AdminFinanceScreen() {
  const { highlightWid } = useSafeSearchParams({ highlightWid: asNumber })
  const [tab, setTab] = useState<TabKey>(highlightWid ? 'withdrawals' : 'profit')
  const mayApprove = useCan('finance.withdraw_approve')
  // The cashier and the owner have their steps in that tab too.
  const hasWithdrawals = useCan(
    'finance.withdraw_approve',
    'finance.payout',
    'finance.owner_approve',
  )
  const withdrawals = useWithdrawals(hasWithdrawals || tab === 'withdrawals', highlightWid)
  const city = useFinanceCity().value
  useEffect(() => {
    if (highlightWid) setTab('withdrawals')
  }, [highlightWid])

  const waiting = {
    refunds: 0,
    withdrawals: withdrawals.pending.length,
    adminWithdrawals: 0,
  }

  const bodies: Record<TabKey, ReactNode> = {
    profit: null,
    report: null,
    orders: null,
    settlements: null,
    mall: null,
    refunds: null,
    withdrawals: <WithdrawalsTab withdrawals={withdrawals} />,
    adminWithdrawals: null,
  }

  return (
    <ConsolePage title="财务结算" beside={<Scope />}>
      <Tabs<TabKey>
        label="财务结算"
        value={tab}
        onChange={setTab}
        tabs={[
          { key: 'profit', label: '盈利提现' },
          { key: 'report', label: '营收报表' },
          { key: 'orders', label: '订单对账' },
          { key: 'settlements', label: '分润结算单' },
          { key: 'mall', label: '商城分账' },
          { key: 'refunds', label: counted('退款审批', waiting.refunds) },
          hasWithdrawals && { key: 'withdrawals', label: counted('提现审批', waiting.withdrawals) },
          mayApprove && {
            key: 'adminWithdrawals',
            label: counted('后台提现终审', waiting.adminWithdrawals),
          },
        ]}
      >
        <Fragment key={city}>{bodies[tab]}</Fragment>
      </Tabs>
    </ConsolePage>
  )
}

const counted = (label: string, count = 0) => (count > 0 ? `${label}（${count}）` : label)

function Scope() {
  const { profile } = useAuth()
  const { value, setValue } = useFinanceCity()
  if (!isRegionAccount(profile)) return <FinanceCitySwitcher value={value} onChange={setValue} />
  const city = profile?.region?.city || profile?.region?.regionName || '本市'
  return (
    <View className="h-8 flex-row items-center gap-2 self-end rounded-md bg-brand-soft px-3">
      <Icon name="lock" tone="brand" size={12} />
      <Text className="text-caption text-brand">{`当前范围：${city}（仅本市数据）`}</Text>
    </View>
  )
}
