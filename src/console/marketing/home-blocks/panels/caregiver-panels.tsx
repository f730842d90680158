import { Button, Inline, Labelled, Line, moved, OrderButtons } from '@/console/kit'
import { safeArray } from '@/core/format/safe'
import { type PanelProps, TextField, ToggleRow } from './controls'
import { LinkPickerField } from './link-picker-field'

const METRICS = [
  { k: 'todayIncome', label: '今日收入' },
  { k: 'todayDone', label: '今日完成' },
  { k: 'ongoing', label: '进行中' },
  { k: 'expectedIncome', label: '预计收入' },
]

export function StatsOverviewPanel({ block, onChange }: PanelProps<'statsOverview'>) {
  const metrics = safeArray(block.metrics)
  const missing = METRICS.filter(({ k }) => !metrics.some((metric) => metric.k === k))
  return (
    <Labelled label="选择指标（按顺序）" hint="已选中的会按此顺序展示">
      {metrics.map(({ k }, at) => {
        const name = METRICS.find((metric) => metric.k === k)?.label ?? k
        return (
          <Inline key={k} apart>
            <Line>{name}</Line>
            <OrderButtons
              name={name}
              at={at}
              total={metrics.length}
              onMove={(step) => onChange({ metrics: moved(metrics, at, at + step) })}
              onRemove={() => onChange({ metrics: metrics.filter((_, i) => i !== at) })}
            />
          </Inline>
        )
      })}
      {missing.map((metric) => (
        <Button
          key={metric.k}
          label={`+ ${metric.label}`}
          onPress={() => onChange({ metrics: [...metrics, metric] })}
        />
      ))}
    </Labelled>
  )
}

export function CurrentTripPanel() {
  return (
    <Labelled label="说明" hint="自动展示该护理员当前进行中的订单，无订单时显示空状态">
      <Line tone="muted">无需额外配置</Line>
    </Labelled>
  )
}

export function HallEntryPanel({ block, onChange, ...place }: PanelProps<'hallEntry'>) {
  return (
    <>
      <TextField
        label="副文案"
        value={block.subtitle}
        onChange={(subtitle) => onChange({ subtitle })}
      />
      <TextField
        label="按钮文字"
        value={block.buttonText}
        onChange={(buttonText) => onChange({ buttonText })}
      />
      <LinkPickerField {...place} value={block.link} onChange={(link) => onChange({ link })} />
    </>
  )
}

const ORDER_STATUSES = [
  ['pending', '待服务'],
  ['serving', '服务中'],
  ['done', '已完成'],
] as const

/** Names every status: the app takes one without a name for one that is off, once any is. */
const ALL_ON = { pending: true, serving: true, done: true }

export function MyOrdersPanel({ block: { statuses }, onChange }: PanelProps<'myOrders'>) {
  return ORDER_STATUSES.map(([status, label]) => (
    <ToggleRow
      key={status}
      label={label}
      value={statuses?.[status]}
      onChange={(isOn) => onChange({ statuses: { ...ALL_ON, ...statuses, [status]: isOn } })}
    />
  ))
}

export function IncomeEntryPanel({ block, onChange, ...place }: PanelProps<'incomeEntry'>) {
  return (
    <>
      <ToggleRow
        label="显示余额"
        value={block.showBalance}
        onChange={(showBalance) => onChange({ showBalance })}
      />
      <TextField
        label="按钮文字"
        value={block.buttonText}
        onChange={(buttonText) => onChange({ buttonText })}
      />
      <LinkPickerField {...place} value={block.link} onChange={(link) => onChange({ link })} />
    </>
  )
}
