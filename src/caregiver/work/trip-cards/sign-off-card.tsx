import { View } from 'react-native'
import { fmtDateTime } from '@/core/format/format'
import { Text } from '@/core/ui/text'
import type { CaregiverOrder } from '../caregiver-order'

/** Whether the family has signed the report of a completed service. */
export function SignOffCard({ order: { status, careLogSignature } }: { order: CaregiverOrder }) {
  if (status !== 'completed' || !careLogSignature) return null
  const { signerName, signedAt } = careLogSignature
  const isSigned = careLogSignature.status === 'signed'
  return (
    <View className="gap-1 rounded-xl bg-page p-3">
      <View className="flex-row items-center justify-between gap-3">
        <Text className="font-semibold">家属签字确认</Text>
        <Text className={isSigned ? 'font-bold text-brand' : 'text-warning'}>
          {isSigned ? '已签字' : '待家属签字'}
        </Text>
      </View>
      <Text className="text-caption text-muted">
        {isSigned
          ? `签字人 ${signerName || '家属'} · ${fmtDateTime(signedAt)}`
          : '完工填报已存档，等待家属在订单详情中签字确认（不影响本单结算）'}
      </Text>
    </View>
  )
}
