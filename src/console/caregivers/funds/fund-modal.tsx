import { useState } from 'react'
import { Keyboard, View } from 'react-native'
import {
  DateRange,
  Drawer,
  dotted,
  EmptyState,
  fmtAmount,
  Line,
  Section,
  Tabs,
} from '@/console/kit'
import { canAny, useOpens } from '@/console/shell'
import { useSafeClose } from '@/core/form/unsaved-input'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Text } from '@/core/ui/text'
import { useAuth } from '@/session/auth-context'
import type { AdminCaregiverRecord } from '../caregiver-record'
import { AdjustTab } from './adjust-tab'
import { fundRecords, fundWithdrawals, type Range } from './fund-requests'
import { LedgerTable } from './ledger-table'
import { type PeriodChoice, SettleTab } from './settle-tab'
import { useFundWrites } from './use-fund-writes'
import { WithdrawalsTable } from './withdrawals-table'

const TABS = [
  { key: 'adjust', label: '余额调整' },
  { key: 'records', label: '流水与提现' },
  { key: 'settle', label: '本期核对' },
] as const

const ALL_DAYS = { from: '', to: '' }

type Props = {
  caregiver: AdminCaregiverRecord
  /** The host keeps the period: who checks a month goes through one caregiver after the other. */
  period: PeriodChoice
  onGoFinance: (withdrawalId: number) => void
  onClose: () => void
}

/** A caregiver's money. Mount it anew for each of them: nothing in it may outlast her. */
export function CaregiverFundModal({ caregiver, period, onGoFinance, onClose }: Props) {
  const { id, name } = caregiver
  const { profile } = useAuth()
  const opens = useOpens()
  const [tab, setTab] = useState<(typeof TABS)[number]['key']>('adjust')
  const [applied, setApplied] = useState<Range>()
  const range = applied ?? ALL_DAYS
  const ledger = useScreenQuery(fundRecords(id, range))
  const withdrawals = useScreenQuery(fundWithdrawals(id))
  const writes = useFundWrites(caregiver)
  const { amount, remark } = writes.form.values

  const isBusy = writes.isBusy || writes.settle.isBusy
  const close = useSafeClose(!!(amount || remark), onClose, isBusy)

  function filter(to?: Range) {
    const { from: first, to: last } = to ?? ALL_DAYS
    if (first === range.from && last === range.to) void ledger.refetch()
    setApplied(to)
  }

  return (
    <Drawer
      title="护工资金管理"
      size="large"
      beside={<Line tone="muted">{dotted(name, `ID ${id}`)}</Line>}
      onClose={close}
      onBackdrop={Keyboard.dismiss}
    >
      <Summary {...caregiver} balance={writes.balance} />
      <Tabs label="资金管理" tabs={TABS} value={tab} onChange={setTab}>
        {tab === 'adjust' &&
          (canAny(profile, ['finance.balance_adjust']) ? (
            <AdjustTab caregiver={caregiver} {...writes} />
          ) : (
            <EmptyState
              icon="lock"
              title="当前账号无资金操作权限"
              description="本窗口仅供查询护工资金账本，余额调整、审批与打款请到「财务管理-资金管理」处理。"
            />
          ))}
        {tab === 'records' && (
          <>
            <Section
              title="时间范围筛选"
              beside={
                <DateRange
                  names={['开始', '结束']}
                  clearLabel="重置"
                  value={range}
                  onChange={filter}
                  onClear={() => filter()}
                />
              }
            >
              {null}
            </Section>
            <WithdrawalsTable
              query={withdrawals}
              canDecide={canAny(profile, ['finance.withdraw_approve'])}
              writes={writes}
              onGoFinance={opens('/admin/finance') ? onGoFinance : undefined}
            />
            <LedgerTable key={`${range.from}~${range.to}`} query={ledger} isFiltered={!!applied} />
          </>
        )}
        {tab === 'settle' && (
          <SettleTab
            id={id}
            period={period}
            canSettle={canAny(profile, ['finance.settle'])}
            settle={writes.settle}
            onShowRecords={() => setTab('records')}
          />
        )}
      </Tabs>
    </Drawer>
  )
}

function Summary({ name, city_name, balance }: AdminCaregiverRecord) {
  return (
    <View className="flex-row items-center justify-between gap-4 rounded-lg bg-muted-soft px-4 py-3">
      <View className="shrink gap-0.5">
        <Line quiet>护工姓名</Line>
        <Text selectable className="text-title font-semibold">
          {name || '-'}
        </Text>
        <Line quiet>{`所属城市：${city_name || '未知'}`}</Line>
      </View>
      <View
        role="group"
        aria-label={`当前账户余额 ${fmtAmount(balance)}`}
        className="items-end gap-0.5"
      >
        <Line quiet>当前账户余额</Line>
        <Text selectable className="text-headline font-semibold text-price tabular-nums">
          {fmtAmount(balance)}
        </Text>
      </View>
    </View>
  )
}
