import { useState } from 'react'
import {
  Button,
  Chips,
  type Column,
  Figures,
  fmtAmount,
  Inline,
  Line,
  Loaded,
  Notice,
  Section,
  Table,
  useWholeList,
} from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { StatusPill } from '@/core/ui/status-pill'
import type { Period } from '../detail/detail-types'
import { minutesText, ontimeText } from '../detail/order-stats'
import { PERIOD_CHOICES } from '../detail/periods'
import { periodCheck } from './fund-requests'
import type { CaregiverSettlementReview } from './fund-types'
import { RejectForm } from './reject-form'
import type { FundWrites } from './use-fund-writes'

export type PeriodChoice = { value: Period; onChange: (period: Period) => void }

type Props = {
  id: number
  period: PeriodChoice
  canSettle: boolean
  settle: FundWrites['settle']
  onShowRecords: () => void
}

export function SettleTab(props: Props) {
  return (
    <>
      <Chips label="周期" choices={PERIOD_CHOICES} {...props.period} />
      <PeriodCheck key={props.period.value} {...props} />
    </>
  )
}

/**
 * Settles a period. There is no verdict to give until the figures of this very period are there.
 */
function PeriodCheck({ id, period: { value: period }, canSettle, settle, onShowRecords }: Props) {
  const query = useScreenQuery(periodCheck(id, period))
  const verdicts = useWholeList(query, ({ trail }) => trail)
  const [isRejecting, setRejecting] = useState(false)
  const disabled = settle.isBusy || !!query.error

  return (
    <Loaded query={query}>
      {({ date, stats, trail }) => (
        <>
          <Section title="本期核对">
            <Figures
              figures={[
                { label: '本期接单', value: stats.total_orders ?? 0 },
                { label: '已完成', value: stats.completed_orders ?? 0, tone: 'success' },
                { label: '已取消', value: stats.cancelled_orders ?? 0, tone: 'danger' },
                { label: '平均服务时长', value: minutesText(stats.avg_duration_min) },
                { label: '履约准时率', value: ontimeText(stats) },
              ]}
            />
          </Section>
          {canSettle ? (
            <Section
              title="本期核对操作"
              note="核对订单数据与资金流水，无异议则审核通过并同步至财务；有异议请驳回并写明原因。"
            >
              {isRejecting ? (
                <RejectForm
                  missing="驳回必须填写原因"
                  disabled={disabled}
                  onReject={(reason) =>
                    settle.run({ period, date, reason, version: stats.version })
                  }
                  onClose={() => setRejecting(false)}
                />
              ) : null}
              <Inline>
                {isRejecting ? null : (
                  <>
                    <Button label="驳回" disabled={disabled} onPress={() => setRejecting(true)} />
                    <Button
                      label="审核通过并同步财务"
                      kind="primary"
                      disabled={disabled}
                      onPress={() => settle.run({ period, date, version: stats.version })}
                    />
                  </>
                )}
                <Button
                  label="同步完成后，到「流水与提现」查看财务记录"
                  kind="text"
                  onPress={onShowRecords}
                />
              </Inline>
            </Section>
          ) : (
            <Notice tone="muted" icon="lock">
              当前账号无结算审核权限
            </Notice>
          )}
          <Table
            label="审核留痕"
            heading={{ title: '审核留痕', note: `${trail.length} 条` }}
            // The failure stands above already.
            list={{ ...verdicts, query: { error: null, refetch: query.refetch } }}
            columns={COLUMNS}
            empty="暂无审核记录"
            note={({ reason }) =>
              reason && <Line quiet tone="danger">{`驳回原因：${reason}`}</Line>
            }
          />
        </>
      )}
    </Loaded>
  )
}

const PERIOD_NAMES = new Map([
  ['total', '全部'],
  ['month', '月'],
  ['week', '周'],
])

const COLUMNS: Column<CaregiverSettlementReview>[] = [
  {
    title: '结论',
    width: 100,
    cell: ({ conclusion }) => (
      <StatusPill
        status={
          conclusion === 'approved'
            ? { text: '审核通过', tone: 'success' }
            : { text: '已驳回', tone: 'danger' }
        }
      />
    ),
  },
  {
    title: '周期',
    width: 220,
    main: true,
    cell: ({ period_type, period_value }) =>
      [PERIOD_NAMES.get(period_type) ?? '日', period_value].filter(Boolean).join(' '),
  },
  { title: '时间', width: 148, cell: ({ created_at }) => fmtDateTime(created_at) },
  { title: '订单', width: 72, align: 'end', cell: ({ order_count }) => `${order_count} 单` },
  { title: '结算金额', width: 112, align: 'end', cell: (one) => fmtAmount(one.settle_amount) },
  { title: '操作人', width: 100, align: 'end', cell: ({ admin_name }) => admin_name || '-' },
]
