import { useState } from 'react'
import { View } from 'react-native'
import {
  Chips,
  dotted,
  Figures,
  FormGroup,
  fmtAmount,
  Inline,
  Line,
  Loaded,
  Section,
  StatTiles,
} from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import type { Tone } from '@/core/ui/theme'
import { orderStats } from './detail-requests'
import type { AdminCaregiverFull, CaregiverOrderStats, Period } from './detail-types'
import { figuresOf, type OrdersAsked } from './order-stats'
import { PERIOD_CHOICES } from './periods'

type OrdersProps = {
  id: number
  /** The figures of all time, which came with the record. */
  operations?: CaregiverOrderStats
  onOpen: (asked: OrdersAsked) => void
}

export function OrdersSection({ id, operations, onOpen }: OrdersProps) {
  const [period, setPeriod] = useState<Period>('total')
  const { data, error, refetch } = useScreenQuery(orderStats(id, period))
  const known = period === 'total' ? operations : undefined
  return (
    <Section
      title="接单运营数据"
      icon="chart-line"
      beside={<Chips label="周期" choices={PERIOD_CHOICES} value={period} onChange={setPeriod} />}
    >
      <Loaded query={{ data: data ?? known, error, refetch }}>
        {(stats) => (
          <StatTiles
            least={132}
            stats={figuresOf(stats, period).map(({ orders, ...stat }) => ({
              ...stat,
              onPress: () => onOpen(orders),
            }))}
          />
        )}
      </Loaded>
    </Section>
  )
}

const WITHDRAWAL_STATES = new Map([
  ['approved', ['已完成', 'success'] as const],
  ['rejected', ['已驳回', 'danger'] as const],
])

export function FinanceSection({ finance = {} }: AdminCaregiverFull) {
  const withdrawals = finance.withdrawals ?? []
  return (
    <Section title="财务与提现数据" icon="wallet">
      <Figures
        figures={[
          { label: '账户余额', value: fmtAmount(finance.balance), tone: 'price' },
          { label: '累计总收入', value: fmtAmount(finance.total_income) },
          { label: '累计提现总额', value: fmtAmount(finance.total_withdrawn) },
          { label: '提现总次数', value: finance.withdraw_count ?? 0 },
        ]}
      />
      <FormGroup title={`提现明细（${withdrawals.length}）`}>
        {withdrawals.map(({ id, amount, status, created_at }) => {
          const [text, tone] = WITHDRAWAL_STATES.get(status) ?? (['处理中', 'warning'] as const)
          return (
            <Inline key={id} apart>
              <Line>{fmtAmount(amount)}</Line>
              <Line tone={tone}>{`${text} · ${fmtDateTime(created_at)}`}</Line>
            </Inline>
          )
        })}
        {withdrawals.length === 0 && <Line tone="muted">暂无提现记录</Line>}
      </FormGroup>
    </Section>
  )
}

const LEVEL_TONES = new Map<string | undefined, Tone>([
  ['S', 'success'],
  ['A', 'teal'],
  ['B', 'info'],
  ['C', 'warning'],
  ['D', 'danger'],
])

export function CreditSection({ credit = {} }: AdminCaregiverFull) {
  const complaints = credit.complaints ?? []
  return (
    <Section title="信用与评价数据" icon="star">
      <Figures
        figures={[
          { label: '当前行为分', value: credit.behavior_score ?? '-' },
          { label: '信用等级', value: credit.level || '-', tone: LEVEL_TONES.get(credit.level) },
          { label: '累计好评', value: credit.good_count ?? 0, tone: 'success' },
          { label: '累计差评', value: credit.bad_count ?? 0, tone: 'danger' },
          { label: '整体评分', value: credit.avg_rating ? `${credit.avg_rating} 分` : '-' },
        ]}
      />
      <FormGroup title={`被投诉记录（${complaints.length}）`}>
        {complaints.map(({ id, content, status, order_no, created_at }) => (
          <Entry
            key={id}
            text={content}
            notes={[
              status === 'resolved' ? '已处理' : '处理中',
              order_no && `订单 ${order_no}`,
              fmtDateTime(created_at),
            ]}
          />
        ))}
        {complaints.length === 0 && <Line tone="muted">暂无投诉</Line>}
      </FormGroup>
    </Section>
  )
}

export function ScoreLogSection({ rewards_punishments: entries = [] }: AdminCaregiverFull) {
  return (
    <Section title="奖惩记录" icon="medal">
      {entries.map(({ id, reason, event_type, created_at, score_delta }) => (
        <Inline key={id} apart>
          <Entry text={reason} notes={[event_type, fmtDateTime(created_at)]} />
          <Line strong tone={score_delta > 0 ? 'success' : 'danger'}>
            {score_delta > 0 ? `+${score_delta}` : score_delta}
          </Line>
        </Inline>
      ))}
      {entries.length === 0 && <Line tone="muted">暂无奖惩记录</Line>}
    </Section>
  )
}

function Entry({ text, notes }: { text?: string; notes: (string | undefined)[] }) {
  return (
    <View className="shrink gap-0.5">
      <Line>{text}</Line>
      <Line quiet>{dotted(...notes)}</Line>
    </View>
  )
}
