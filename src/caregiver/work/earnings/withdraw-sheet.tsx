import { useState } from 'react'
import { View } from 'react-native'
import { fmtMoney, fmtYuan } from '@/core/format/format'
import { Button } from '@/core/ui/button'
import { Field } from '@/core/ui/field'
import { FormSheet } from '@/core/ui/form-sheet'
import { Text } from '@/core/ui/text'
import { AccountChoice } from './account-choice'
import { BindSheet } from './bind-sheet'
import type { PayoutType } from './earnings-records'
import type { Figures, WithdrawGate } from './earnings-rules'
import type { WithdrawalForm } from './use-withdrawal'

type Props = { form: WithdrawalForm; figures: Figures; gate: WithdrawGate }

/** With the sheet above it that binds an account. */
export function WithdrawSheet({ form, figures, gate }: Props) {
  const [isBinding, setBinding] = useState(false)
  const [bindType, setBindType] = useState<PayoutType>('alipay')
  const submitLabel = gate.blockedLine ? '今日不可提现' : '确认提现'
  return (
    <>
      {form.isOpen ? (
        <FormSheet
          title="申请提现"
          isChanged={form.amountText !== ''}
          submit={{
            label: submitLabel,
            busy: form.isSubmitting,
            disabled: Boolean(gate.obstacle),
            onPress: form.submit,
          }}
          onClose={form.close}
        >
          <View className="flex-row gap-2">
            <Tile name="可提现" amount={figures.available} className="text-brand" />
            <Tile name="审核中冻结" amount={figures.frozen} />
            <Tile name="累计已提现" amount={figures.withdrawn} />
          </View>
          <View className="gap-2">
            <Text className="font-semibold">提现到</Text>
            <AccountChoice
              choice={form.choice}
              onBindFirst={() => {
                setBindType('alipay')
                setBinding(true)
              }}
              onBindMore={() => setBinding(true)}
            />
          </View>
          <View>
            <Field
              label="提现金额（元）"
              placeholder="输入提现金额"
              inputMode="decimal"
              value={form.amountText}
              onChangeText={form.setAmountText}
            />
            <View className="flex-row items-center justify-between">
              <Text className="text-muted">最多可提 {fmtYuan(figures.available)}</Text>
              <Button
                small
                kind="plain"
                label={gate.obstacle ?? '全部提现'}
                disabled={Boolean(gate.obstacle)}
                onPress={() => form.setAmountText(fmtMoney(figures.available))}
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
        type={bindType}
        onTypeChange={setBindType}
        choice={form.choice}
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
