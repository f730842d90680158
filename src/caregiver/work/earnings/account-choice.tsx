import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { KindIcon } from '@/core/ui/record-kind'
import { Text } from '@/core/ui/text'
import type { PayoutAccount } from './earnings-records'
import { PAYOUT_TYPES, payoutType } from './payout-types'
import type { PayoutChoice } from './use-payout-accounts'

type Props = { choice: PayoutChoice; onBindFirst: () => void; onBindMore: () => void }

export function AccountChoice({ choice, onBindFirst, onBindMore }: Props) {
  const { accounts, selectedId, select } = choice
  if (accounts.length === 0) {
    return (
      <View className="items-center gap-1 rounded-2xl bg-page px-3 pt-4 pb-2">
        <Text className="text-center text-muted">请先绑定提现账户（支付宝 / 微信 / 银行卡）</Text>
        <Button small label="+ 立即绑定" onPress={onBindFirst} />
      </View>
    )
  }
  return (
    <>
      <View role="radiogroup" aria-label="提现到" className="gap-2">
        {accounts.map((account) => (
          <AccountRow
            key={account.id}
            account={account}
            isOn={account.id === selectedId}
            onPress={() => select(account.id)}
          />
        ))}
      </View>
      <Press
        label="新增提现账户"
        onPress={onBindMore}
        className="flex-row items-center justify-center gap-2 rounded-2xl border border-dashed border-brand"
      >
        <Icon name="plus" tone="brand" size={14} />
        <Text className="font-semibold text-brand">新增提现账户</Text>
      </Press>
    </>
  )
}

type RowProps = { account: PayoutAccount; isOn: boolean; onPress: () => void }

function AccountRow({ account, isOn, onPress }: RowProps) {
  const kind = payoutType(account.type) ?? PAYOUT_TYPES.alipay
  const name = `${account.label}（${account.account_no}）`
  return (
    <Press role="radio" label={name} aria-checked={isOn} onPress={onPress}>
      <View
        className="flex-row items-center gap-3 rounded-2xl border border-line px-3 py-2"
        style={isOn ? { backgroundColor: kind.bg, borderColor: kind.color } : undefined}
      >
        <KindIcon kind={kind} />
        <View className="min-w-0 flex-1">
          <View className="flex-row items-center gap-1">
            <Text className="shrink font-semibold">{name}</Text>
            {account.is_default ? (
              <Text className="shrink-0 rounded-md bg-brand px-1.5 text-caption text-surface">
                默认
              </Text>
            ) : null}
          </View>
          <Text className={`text-caption ${isOn ? '' : 'text-muted'}`}>
            {[kind.label, account.bank_name].filter(Boolean).join(' · ')}
          </Text>
        </View>
        <View className="w-5">
          {isOn ? <Icon name="circle-check" color={kind.color} size={20} /> : null}
        </View>
      </View>
    </Press>
  )
}
