import { View } from 'react-native'
import { fmtDurationMin, fmtMoney } from '@/core/format/format'
import { travelModeLabel } from '@/core/status/travel-mode'
import { Card } from '@/core/ui/card'
import { DetailCard, NamedValue } from '@/core/ui/detail-card'
import { Icon } from '@/core/ui/icon/icon'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { itemText } from '@/domain/orders/item-text'
import type { CaregiverOrder } from '../caregiver-order'

type Props = { order: CaregiverOrder }

export function ToolsCard({ order }: Props) {
  const tools = order.tools_snapshot ?? []
  const toBring = tools.filter(({ selfProvided }) => !selfProvided)
  const provided = tools.flatMap(({ name, selfProvided }) => (selfProvided ? name : []))
  if (tools.length === 0) return null
  if (toBring.length === 0) {
    return (
      <Card className="flex-row items-center gap-2">
        <Icon name="circle-check" tone="brand" />
        <Text className="flex-1">本单配套工具全部由家属自备，无需携带设备上门</Text>
      </Card>
    )
  }
  return (
    <DetailCard title="需携带设备清单" badge={{ tone: 'warning', text: '上门必带' }}>
      {toBring.map(({ name }) => (
        <View key={name} className="flex-row items-center gap-2">
          <Icon name="toolbox" tone="warning" />
          <Text className="flex-1">{name}</Text>
        </View>
      ))}
      {provided.length > 0 ? (
        <Text className="border-t border-line pt-2.5 text-muted">
          家属自备（无需携带）：{provided.join('、')}
        </Text>
      ) : null}
    </DetailCard>
  )
}

export function ItemsCard({ order }: Props) {
  const { items_snapshot, travel_fee, travel_mode, estimatedIncome } = order
  return (
    <DetailCard title="服务项目">
      {items_snapshot?.map((item, at) => {
        const duration = fmtDurationMin(item.durationMin ?? item.duration_min)
        return (
          <View key={at} className="flex-row items-center gap-3">
            <View className="flex-1 flex-row items-center gap-2">
              <Text className="shrink font-semibold">{itemText(item)}</Text>
              {item.is_medical ? <StatusPill status={{ tone: 'danger', text: '医疗' }} /> : null}
            </View>
            {duration ? <Text className="text-muted">标准时长 {duration}</Text> : null}
          </View>
        )
      })}
      {Number(travel_fee) > 0 ? (
        <NamedValue name={`出行补贴：${travelModeLabel(travel_mode)}`}>
          <Text>¥{fmtMoney(travel_fee)}</Text>
        </NamedValue>
      ) : null}
      <View className="flex-row items-center justify-between gap-3 border-t border-line pt-2.5">
        <Text className="shrink text-muted">本单预估收入（履约池结算）</Text>
        <Text className="text-title font-bold text-brand">¥{fmtMoney(estimatedIncome)}</Text>
      </View>
    </DetailCard>
  )
}

export function OvertimeCard({ order: { overtime, overdue } }: Props) {
  if (!overtime) return null
  return (
    <View role="alert" className="gap-1 rounded-2xl border border-warning bg-warning-soft p-4">
      <View className="flex-row items-center gap-2">
        <Icon name="clock" tone="warning" />
        <Text className="text-lead font-bold text-warning">本单已超时</Text>
      </View>
      <Text>
        {overdue
          ? '本单已严重超时（超过预约结束时间 24 小时），订单已标记为异常，请尽快完成服务或联系客服处理。'
          : '本单已超过预约结束时间 2 小时，请尽快完成服务或联系客服处理。'}
      </Text>
    </View>
  )
}
