import { type Column, ConsolePage, fmtAmount, Line, Table, useExport } from '@/console/kit'
import { StatusPill } from '@/core/ui/status-pill'
import { pager } from '../pager'
import { useFinanceList } from '../use-finance-list'
import { exportWords } from './export-words'
import { DIFFERENCES_EXPORT, differences } from './reconciliation-requests'
import type { CaregiverReconciliation } from './reconciliation-types'

type Row = CaregiverReconciliation & { id: number }

const toneOf = ({ diff }: Row) => (diff > 0 ? 'warning' : diff < 0 ? 'danger' : 'success')

const AMOUNT = { width: 160, align: 'end' } as const

const COLUMNS: Column<Row>[] = [
  {
    title: '护理员',
    width: 280,
    main: true,
    cell: ({ caregiver_name, caregiver_phone, settle_count }) => (
      <>
        <Line strong>{caregiver_name || '未命名护工'}</Line>
        <Line quiet>{`手机号 ${caregiver_phone || '—'} · 结算 ${settle_count} 单`}</Line>
      </>
    ),
  },
  {
    title: '状态',
    width: 120,
    cell: (row) => <StatusPill status={{ text: row.status, tone: toneOf(row) }} />,
  },
  { ...AMOUNT, title: '应得（结算）', cell: ({ should_receive }) => fmtAmount(should_receive) },
  { ...AMOUNT, title: '已打款', cell: ({ paid }) => fmtAmount(paid) },
  {
    ...AMOUNT,
    title: '差异',
    cell: (row) => (
      <Line strong tone={toneOf(row)}>
        {fmtAmount(row.diff)}
      </Line>
    ),
  },
]

export function AdminFinanceReconcileScreen() {
  const list = useFinanceList(differences, {})
  const exporting = useExport({ ...DIFFERENCES_EXPORT, ...exportWords(list.total) })
  return (
    <ConsolePage
      title="对账差异"
      subtitle="按护理员维度核对「应收 vs 已打款」，差异为正表示待打款"
      actions={[exporting]}
    >
      <Table label="对账差异" list={list} columns={COLUMNS} empty="暂无对账数据" pager={pager} />
    </ConsolePage>
  )
}
