import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { KindIcon } from '@/core/ui/record-kind'
import { Text } from '@/core/ui/text'
import { useTone } from '@/core/ui/use-tone'
import type { PayoutAccount } from './earnings-records'
import { PAYOUT_TYPES, payoutType } from './payout-types'

type Props = {
  accounts: PayoutAccount[]
  value?: number
  onChange: (id: number) => void
  onBindFirst: () => void
  onBindMore: () => void
}

export function AccountChoice({ accounts, value, onChange, onBindFirst, onBindMore }: Props) {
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
            isOn={account.id === value}
            onPress={() => onChange(account.id)}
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
  const { color, bg } = useTone(kind)
  const name = `${account.label}（${account.account_no}）`
  return (
    <Press role="radio" label={name} aria-checked={isOn} onPress={onPress}>
      <View
        className="flex-row items-center gap-3 rounded-2xl border border-line px-3 py-2"
        style={isOn ? { backgroundColor: bg, borderColor: color } : undefined}
      >
        <KindIcon kind={kind} />
        <View className="min-w-0 flex-1">
          <View className="flex-row items-center gap-1">
            <Text className="shrink font-semibold">{name}</Text>
            {account.is_default ? <DefaultMark /> : null}
          </View>
          <Text className={`text-caption ${isOn ? '' : 'text-muted'}`}>
            {[kind.label, account.bank_name].filter(Boolean).join(' · ')}
          </Text>
        </View>
        <View className="w-5">
          {isOn ? <Icon name="circle-check" tone={kind.tone} size={20} /> : null}
        </View>
      </View>
    </Press>
  )
}

export const DefaultMark = () => (
  <Text className="shrink-0 rounded-md bg-brand px-1.5 text-caption text-surface">默认</Text>
)
