import { useIsFocused } from 'expo-router'
import { useState } from 'react'
import { View } from 'react-native'
import {
  Chips,
  type Column,
  Composed,
  ConsolePage,
  DateRange,
  Figures,
  FilterBar,
  Inline,
  Line,
  Table,
  useExport,
  useList,
  useOpened,
} from '@/console/kit'
import { centsToYuan, fmtDateTime } from '@/core/format/format'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import { pager } from '../pager'
import { amountColumn } from '../reports/amount-column'
import { ClearingDialog } from './clearing-dialog'
import { clearingExport, clearingList } from './clearing-requests'
import {
  fmtCents,
  rateText,
  ratioText,
  STATUS_CHOICES,
  serviceTime,
  statusOf,
} from './clearing-texts'
import type { Clearing, ClearingList } from './clearing-types'

const amount = (title: string, field: keyof Clearing & `${string}_cents`) =>
  amountColumn<Clearing>(title, (sheet) => centsToYuan(sheet[field]), 90)

const COLUMNS: Column<Clearing>[] = [
  {
    title: '清分单',
    width: 164,
    cell: (sheet) => (
      <>
        <Line strong>{sheet.clearing_no}</Line>
        <Line quiet>{`订单 ${sheet.order_no || `#${sheet.id}`}`}</Line>
      </>
    ),
  },
  {
    title: '状态 / 结算时间',
    width: 140,
    cell: (sheet) => (
      <>
        <StatusPill status={statusOf(sheet)} />
        <Line quiet>{fmtDateTime(sheet.created_at)}</Line>
      </>
    ),
  },
  amount('订单总额', 'total_cents'),
  amount('总部金额', 'hq_cents'),
  amount('加盟商金额', 'franchisee_cents'),
  {
    title: '护理员金额',
    width: 128,
    align: 'end',
    cell: ({ caregiver_cents, paid_cents }) => (
      <>
        <Line tone={caregiver_cents < 0 ? 'danger' : 'ink'}>{fmtCents(caregiver_cents)}</Line>
        {paid_cents > 0 ? <Line quiet>{`已打款 ${fmtCents(paid_cents)}`}</Line> : null}
      </>
    ),
  },
  { title: '比例与服务', width: 278, main: true, cell: (sheet) => <Terms sheet={sheet} /> },
]

/** The splits of the orders. Each return begins without a filter. */
export function AdminFinanceClearingsScreen() {
  const isFocused = useIsFocused()
  const [visit, setVisit] = useState({ isFocused, count: 0 })
  if (visit.isFocused !== isFocused) setVisit({ isFocused, count: visit.count + Number(isFocused) })
  return <Clearings key={visit.count} />
}

function Clearings() {
  const list = useList(clearingList, { status: '', from: '', to: '' })
  const detail = useOpened<Clearing>()
  const exporting = useExport({
    ...clearingExport(list.filters),
    label: '导出CSV',
    failed: { title: '导出失败', text: '请重试' },
  })
  // The sums of another range would pass for those of the one that failed.
  const summary = list.isOutdated && list.query.error ? undefined : list.answer?.summary

  return (
    <ConsolePage
      title="分账与清分单"
      subtitle="逐单查看总部/加盟商/护理员三方分账，比例均为订单生成时的快照值（金额以分计算、元展示）"
      actions={[exporting]}
    >
      <FilterBar>
        <Chips label="状态" choices={STATUS_CHOICES} {...list.filter('status')} />
        <DateRange value={list.filters} onChange={list.setFilters} />
      </FilterBar>
      <Table
        label="清分单"
        list={list}
        toolbar={summary && <Summary {...summary} />}
        columns={COLUMNS}
        onRowPress={detail.open}
        empty="暂无清分单"
        pager={pager}
      />
      {detail.item && <ClearingDialog sheet={detail.item} onClose={detail.close} />}
    </ConsolePage>
  )
}

function Summary(summary: NonNullable<ClearingList['summary']>) {
  return (
    <>
      <Figures
        figures={[
          { label: '已结算', value: summary.settled_count },
          { label: '已提现', value: summary.withdrawn_count },
          { label: '已回退', value: summary.reversed_count },
          { label: '待结算（已完成未分账）', value: summary.pending_count },
          { label: '结算总额', value: fmtCents(summary.settled_total_cents) },
          { label: '回退总额', value: fmtCents(summary.reversed_total_cents) },
        ]}
      />
      {summary.reversed_total_cents ? (
        <View className="items-end">
          <Line quiet>结算总额已扣除回退</Line>
        </View>
      ) : null}
    </>
  )
}

function Terms({ sheet }: { sheet: Clearing }) {
  const { travel_cents, city_name, caregiver_name, remark } = sheet
  const served = [
    `服务时间 ${serviceTime(sheet)}`,
    city_name || '—',
    `护理员 ${caregiver_name || '—'}`,
    ...(remark ? [remark] : []),
  ]
  return (
    <>
      <Inline>
        {travel_cents > 0 ? <Tag tone="info" text={`出行补贴 ${fmtCents(travel_cents)}`} /> : null}
        <Tag tone="neutral" text={`抽佣 ${rateText(sheet)}`} />
        <Tag tone="neutral" text={`分润 ${ratioText(sheet.profit_ratio)}`} />
      </Inline>
      <Line quiet>
        <Composed parts={served} />
      </Line>
    </>
  )
}
