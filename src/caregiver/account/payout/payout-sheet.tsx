import { View } from 'react-native'
import { fmtYuan } from '@/core/format/format'
import { Button } from '@/core/ui/button'
import { Field } from '@/core/ui/field'
import { FormPart, FormSheet } from '@/core/ui/form-sheet'
import { Text } from '@/core/ui/text'
import { AccountChoice } from '../../work/earnings/account-choice'
import type { PayoutAccount } from '../../work/earnings/earnings-records'
import type { Balance } from './payout-rules'
import type { Payout } from './use-payout'

type Props = { payout: Payout; accounts: PayoutAccount[]; balance: Balance }

export function PayoutSheet({ payout, accounts, balance: { available, frozen } }: Props) {
  const { form } = payout
  return (
    <FormSheet
      title="申请提现"
      hasWork={false}
      staysOnBackdrop
      submit={{ label: '确认提现', busy: payout.isBusy, onPress: payout.handleWithdraw }}
      onClose={payout.closeWithdraw}
    >
      <FormPart title="提现到">
        <AccountChoice
          accounts={accounts}
          {...form.choice('accountId')}
          onBindFirst={payout.openBind}
          onBindMore={payout.openBind}
        />
      </FormPart>
      <View>
        <Field
          label="提现金额（元）"
          placeholder="请输入金额"
          inputMode="decimal"
          {...form.text('amount')}
        />
        <View className="flex-row items-center gap-2">
          <Text className="flex-1 text-muted">
            可提现 {fmtYuan(available)}，审核中冻结 {fmtYuan(frozen)}
          </Text>
          <Button
            small
            kind="plain"
            label={available > 0 ? '全部提现' : '当前无可提现余额'}
            disabled={available <= 0}
            onPress={() => form.set({ amount: String(available) })}
          />
        </View>
        <Text className="text-caption text-muted">
          · 提现需平台财务审核，审核通过后打款（此时金额计入冻结）
        </Text>
        <Text className="text-caption text-muted">· 同一时间仅允许一笔待审核的提现申请</Text>
      </View>
    </FormSheet>
  )
}
