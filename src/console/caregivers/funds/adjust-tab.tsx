import { View } from 'react-native'
import { Button, ChoiceField, Field, Inline, MoneyField } from '@/console/kit'
import { ADJUSTMENT_LABELS, type FundWrites } from './use-fund-writes'

const TYPES = (['add', 'deduct'] as const).map((key) => ({ key, label: ADJUSTMENT_LABELS[key] }))

const AMOUNT = /^\d*\.?\d{0,2}$/

export function AdjustTab({ form, submitAdjust, isBusy }: FundWrites) {
  const isAdding = form.values.type === 'add'
  return (
    <View className="max-w-120 gap-4">
      <ChoiceField label="操作类型" choices={TYPES} {...form.choice('type')} />
      <MoneyField
        label="调整金额（元）"
        icon="yen-sign"
        suffix={null}
        placeholder={isAdding ? '请输入增加金额' : '请输入扣减金额'}
        hint="仅允许输入大于 0 的数字，最多两位小数"
        {...form.text('amount')}
        onChangeText={(amount) => AMOUNT.test(amount) && form.set({ amount })}
      />
      <Field
        label="操作备注"
        required="必填"
        multiline
        maxLength={200}
        placeholder="填写余额变动原因（人工补助、扣款、纠错调账等）"
        {...form.text('remark')}
      />
      <Inline>
        <Button
          label="提交调整"
          kind={isAdding ? 'primary' : 'destructive'}
          busy={isBusy}
          onPress={submitAdjust}
        />
      </Inline>
    </View>
  )
}
