import { useState } from 'react'
import { View } from 'react-native'
import { useForm } from '@/core/form/use-form'
import { fmtMoney, fmtYuan } from '@/core/format/format'
import { QueryView } from '@/core/query/query-view'
import { Button } from '@/core/ui/button'
import { Field } from '@/core/ui/field'
import { FormSheet } from '@/core/ui/form-sheet'
import { ErrorLine, Skeleton } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { AccountChoice } from './account-choice'
import { accountErrors, BindSheet, NEW_ACCOUNT } from './bind-sheet'
import type { Figures, WithdrawGate } from './earnings-rules'
import type { WithdrawalFlow } from './use-withdrawal'

const ACCOUNTS_FAILED = '提现账户加载失败'

type Props = { flow: WithdrawalFlow; figures: Figures; gate: WithdrawGate }

/** Asks for a withdrawal. Above it comes the sheet that binds an account. */
export function WithdrawSheet({ flow, figures, gate }: Props) {
  const { form, accounts } = flow
  const [isBinding, setBinding] = useState(false)
  const newAccount = useForm(NEW_ACCOUNT, accountErrors)
  const submitLabel = gate.blockedLine ? '今日不可提现' : '确认提现'
  return (
    <>
      {flow.isOpen ? (
        <FormSheet
          title="申请提现"
          hasWork={false}
          staysOnBackdrop={form.isChanged}
          submit={{
            label: submitLabel,
            busy: flow.isSubmitting,
            disabled: Boolean(gate.obstacle) || !accounts.data,
            onPress: flow.submit,
          }}
          onClose={flow.close}
        >
          <View className="flex-row gap-2">
            <Tile name="可提现" amount={figures.available} className="text-brand" />
            <Tile name="审核中冻结" amount={figures.frozen} />
            <Tile name="累计已提现" amount={figures.withdrawn} />
          </View>
          <View className="gap-2">
            <Text className="font-semibold">提现到</Text>
            {accounts.data && accounts.error ? (
              <ErrorLine text={ACCOUNTS_FAILED} onRetry={() => void accounts.refetch()} />
            ) : null}
            <QueryView
              inline
              query={accounts}
              failure={ACCOUNTS_FAILED}
              loading={<Skeleton className="h-16 w-full" />}
            >
              {(list) =>
                accounts.error && list.length === 0 ? null : (
                  <AccountChoice
                    accounts={list}
                    {...form.choice('accountId')}
                    onBindFirst={() => {
                      newAccount.set({ type: 'alipay' })
                      setBinding(true)
                    }}
                    onBindMore={() => setBinding(true)}
                  />
                )
              }
            </QueryView>
          </View>
          <View>
            <Field
              label="提现金额（元）"
              placeholder="输入提现金额"
              inputMode="decimal"
              {...form.text('amount')}
            />
            <View className="flex-row items-center justify-between">
              <Text className="text-muted">最多可提 {fmtYuan(figures.available)}</Text>
              <Button
                small
                kind="plain"
                label={gate.obstacle ?? '全部提现'}
                disabled={Boolean(gate.obstacle)}
                onPress={() => form.set({ amount: fmtMoney(figures.available) })}
              />
            </View>
            {gate.blockedLine ? (
              <Text className="mb-2 rounded-xl bg-warning-soft px-3 py-2 text-warning">
                {gate.blockedLine}
              </Text>
            ) : null}
            <Text className="text-caption text-muted">
              · 提现需平台财务审核，审核中金额计入冻结，不再计入可提现
            </Text>
            <Text className="text-caption text-muted">
              · 同一时间仅允许一笔待审核的提现申请，审核通过后打款
            </Text>
          </View>
        </FormSheet>
      ) : null}
      <BindSheet
        visible={isBinding}
        form={newAccount}
        isFirst={accounts.data?.length === 0}
        onBound={flow.selectBound}
        onClose={() => setBinding(false)}
      />
    </>
  )
}

type TileProps = { name: string; amount: number; className?: string }

function Tile({ name, amount, className = '' }: TileProps) {
  return (
    <View className="flex-1 items-center rounded-xl bg-page py-2">
      <Text className="text-caption text-muted">{name}</Text>
      <Text className={`text-lead font-bold ${className}`}>{fmtYuan(amount)}</Text>
    </View>
  )
}
