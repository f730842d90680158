import { View } from 'react-native'
import { fmtYuan } from '@/core/format/format'
import { Press } from '@/core/ui/press'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import type { Figures, WithdrawGate } from './earnings-rules'

type Props = {
  title?: string
  figures: Pick<Figures, 'available' | 'frozen' | 'withdrawn'> & { income?: number }
  gate: WithdrawGate
  busy?: boolean
  onWithdraw: () => void
}

export function BalanceCard({
  title = '可提现余额',
  figures,
  gate,
  busy = false,
  onWithdraw,
}: Props) {
  const label = gate.obstacle ?? '申请提现'
  const note = figures.available < 0 ? '不足的部分由后续收入自动补足' : gate.blockedLine
  return (
    <View className="gap-4 rounded-3xl bg-brand p-5">
      <View>
        <Text className="text-surface">{title}</Text>
        <Text className="text-amount font-bold text-surface">{fmtYuan(figures.available)}</Text>
      </View>
      <View className="flex-row justify-between gap-2">
        <Figure name="审核中冻结" amount={figures.frozen} />
        <Figure name="累计已提现" amount={figures.withdrawn} />
        {figures.income === undefined ? null : <Figure name="累计收入" amount={figures.income} />}
      </View>
      <Press label={label} disabled={Boolean(gate.obstacle)} busy={busy} onPress={onWithdraw}>
        <View
          className={`h-12 flex-row items-center justify-center gap-2 rounded-full ${
            gate.isDimmed ? 'bg-ink/25' : 'bg-surface'
          }`}
        >
          {busy ? <Spinner tone={gate.isDimmed ? 'surface' : 'brand'} size={18} /> : null}
          <Text
            className={`text-lead font-semibold ${gate.isDimmed ? 'text-surface' : 'text-brand'}`}
          >
            {label}
          </Text>
        </View>
      </Press>
      {note ? <Text className="-mt-1 text-center text-surface">{note}</Text> : null}
    </View>
  )
}

function Figure({ name, amount }: { name: string; amount: number }) {
  return (
    <View className="grow">
      <Text className="text-caption text-surface">{name}</Text>
      <Text className="text-lead font-bold text-surface">{fmtYuan(amount)}</Text>
    </View>
  )
}
