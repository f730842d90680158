import { useState } from 'react'
import { View } from 'react-native'
import { Control, Facts, Inline, Line, Notice, Section } from '@/console/kit'
import { fmtYuan } from '@/core/format/format'
import { safeArray, safeObject } from '@/core/format/safe'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { ElderRecord } from '@/domain/elders/elder-record'
import type { OrderDetail } from '../order-types'
import {
  amountLines,
  basicFacts,
  cancelLines,
  elderFacts,
  fmtElderVal,
  itemLines,
} from './order-facts'

// What was booked, for whom, and at what price.

type Props = { order: OrderDetail }

export function Basics({ order }: Props) {
  return (
    <Section title="基础信息">
      <Facts facts={basicFacts(order)} />
      {order.insurance_liability_no ? (
        <Notice tone="success" icon="shield-halved">
          {`平台责任险：${order.insurance_liability_no}\n护理员意外险：${order.insurance_accident_no || '-'}`}
        </Notice>
      ) : null}
    </Section>
  )
}

export function Cancellation({ order }: Props) {
  if (!order.cancel_by) return null
  return (
    <Section title="取消记录">
      <Notice tone="danger" icon="ban">
        {cancelLines(order).join('\n')}
      </Notice>
    </Section>
  )
}

export function Elders({ order }: Props) {
  const [expanded, setExpanded] = useState<number>()
  const elders = safeArray(order.elders_snapshot).map((elder) => safeObject(elder))
  if (elders.length === 0) return null
  return (
    <Section
      title={`服务老人档案（快照 · ${elders.length}位）`}
      footnote="档案为下单时刻存档快照，不随老人档案后续修改变化"
    >
      {elders.map((elder, index) => (
        <ElderSnapshotCard
          key={elder.id ?? `at ${index}`}
          index={index}
          elder={elder}
          expanded={index === expanded}
          onToggle={() => setExpanded(index === expanded ? undefined : index)}
        />
      ))}
    </Section>
  )
}

type ElderProps = {
  index: number
  elder: Partial<ElderRecord>
  expanded: boolean
  onToggle: () => void
}

function ElderSnapshotCard({ index, elder, expanded, onToggle }: ElderProps) {
  const title = fmtElderVal(elder.name) + (elder.age == null ? '' : ` · ${elder.age}岁`)
  return (
    <View className="rounded-md border border-line">
      <Control
        label={title}
        aria-expanded={expanded}
        onPress={onToggle}
        className="h-10 flex-row items-center gap-2 rounded-md px-3 hover:bg-ink/5"
      >
        <View className="h-5 w-5 items-center justify-center rounded-full bg-brand-soft">
          <Text className="text-small text-brand">{index + 1}</Text>
        </View>
        <Text className="flex-1 text-caption font-medium">{title}</Text>
        <Icon name={expanded ? 'chevron-up' : 'chevron-down'} tone="muted" size={12} />
      </Control>
      {expanded ? (
        <View className="border-t border-line p-3">
          <Facts facts={elderFacts(elder)} />
        </View>
      ) : null}
    </View>
  )
}

export function Items({ order }: Props) {
  return (
    <Section title="项目明细（快照）">
      {itemLines(order).map(([name, amount], at) => (
        <Inline apart key={`${at} ${name}`}>
          <Line>{name}</Line>
          <Line>{amount}</Line>
        </Inline>
      ))}
      <View className="gap-2 border-t border-line pt-3">
        {amountLines(order).map(([name, amount]) => (
          <Inline apart key={name}>
            <Line tone="muted">{name}</Line>
            <Line>{amount}</Line>
          </Inline>
        ))}
        <Inline apart>
          <Line strong>实付</Line>
          <Line strong tone="price">
            {fmtYuan(order.total_amount)}
          </Line>
        </Inline>
      </View>
    </Section>
  )
}
