import {
  ALL,
  Chips,
  type Column,
  ConsolePage,
  DateRange,
  FilterBar,
  fmtAmount,
  Line,
  Table,
  useExport,
} from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import type { StatusEntry } from '@/core/status/status'
import { StatusPill } from '@/core/ui/status-pill'
import { pager } from '../pager'
import { useFinanceList } from '../use-finance-list'
import { exportWords } from './export-words'
import { type FlowFilters, flowsExport, fundFlows } from './reconciliation-requests'
import type { FlowSource, FundFlowRecord } from './reconciliation-types'

const SOURCES = new Map<FlowSource, StatusEntry>([
  ['fulfill', { text: '履约分账', tone: 'success' }],
  ['withdrawal', { text: '提现', tone: 'warning' }],
  ['refund', { text: '退款', tone: 'danger' }],
  ['reversal', { text: '冲正', tone: 'violet' }],
  ['caregiver_fund', { text: '护理员资金', tone: 'info' }],
])

const CHOICES = [ALL, ...[...SOURCES].map(([key, { text }]) => ({ key, label: text }))]

const COLUMNS: Column<FundFlowRecord>[] = [
  {
    title: '来源',
    width: 124,
    cell: ({ source }) => <StatusPill status={SOURCES.get(source as FlowSource) ?? source} />,
  },
  { title: '类型', width: 110, cell: ({ flow_type }) => flow_type },
  {
    title: '说明',
    width: 360,
    main: true,
    cell: ({ remark, ref_no }) => `${remark || '—'}${ref_no ? ` · 单号 ${ref_no}` : ''}`,
  },
  { title: '时间', width: 150, cell: ({ created_at }) => fmtDateTime(created_at) },
  {
    title: '金额',
    width: 130,
    align: 'end',
    cell: ({ amount }) => (
      <Line strong tone={amount < 0 ? 'danger' : 'success'}>
        {`${amount < 0 ? '-' : '+'}${fmtAmount(Math.abs(amount))}`}
      </Line>
    ),
  },
]

const NO_FILTERS: FlowFilters = { source: '', from: '', to: '' }

export function AdminFinanceRecordsScreen() {
  const list = useFinanceList(fundFlows, NO_FILTERS)
  const exporting = useExport({
    ...flowsExport(list.filters),
    ...exportWords(list.total),
  })
  return (
    <ConsolePage
      title="资金流水"
      subtitle="全量资金变动时间线（履约分账 / 提现 / 退款 / 护理员资金）"
      actions={[exporting]}
    >
      <FilterBar>
        <Chips label="来源" choices={CHOICES} {...list.filter('source')} />
        <DateRange value={list.filters} onChange={list.setFilters} />
      </FilterBar>
      <Table label="资金流水" list={list} columns={COLUMNS} empty="暂无流水记录" pager={pager} />
    </ConsolePage>
  )
}
