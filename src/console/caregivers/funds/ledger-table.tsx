import { type Column, fmtAmount, Inline, Line, Table, useWholeList } from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import type { Loadable } from '@/core/query/query-view'
import { Icon } from '@/core/ui/icon/icon'
import type { CaregiverFundRecord } from './fund-types'

const KINDS = new Map([
  ['order_income', '服务订单收入'],
  ['manual_add', '人工加款'],
  ['manual_deduct', '人工扣款'],
  ['withdraw_apply', '发起提现申请'],
  ['withdraw_approved', '提现审核通过'],
  ['withdraw_rejected', '提现驳回'],
])

function SignedAmount({ amount }: { amount: number }) {
  const sign = amount > 0 ? '+' : amount < 0 ? '-' : ''
  return (
    <Line strong tone={amount > 0 ? 'success' : amount < 0 ? 'danger' : 'muted'}>
      {sign + fmtAmount(Math.abs(amount))}
    </Line>
  )
}

const COLUMNS: Column<CaregiverFundRecord>[] = [
  {
    title: '类型',
    width: 260,
    main: true,
    cell: ({ record_type, remark }) => (
      <>
        <Inline>
          <Icon
            name={record_type.startsWith('withdraw') ? 'arrow-down' : 'arrow-up'}
            tone="muted"
            size={12}
          />
          <Line>{KINDS.get(record_type) ?? record_type}</Line>
        </Inline>
        {remark ? <Line quiet>{`备注：${remark}`}</Line> : null}
      </>
    ),
  },
  { title: '时间', width: 148, cell: ({ created_at }) => fmtDateTime(created_at) },
  {
    title: '金额',
    width: 128,
    align: 'end',
    cell: ({ amount }) => <SignedAmount amount={amount} />,
  },
  { title: '变动后余额', width: 112, align: 'end', cell: (one) => fmtAmount(one.balance_after) },
  { title: '操作人', width: 100, align: 'end', cell: ({ admin_name }) => admin_name || '系统' },
]

type Props = { query: Loadable<CaregiverFundRecord[]>; isFiltered: boolean }

/** Give it a key of its range: a list keeps its last rows until others come. */
export function LedgerTable({ query, isFiltered }: Props) {
  const list = useWholeList(query, (all) => all)
  const note = query.data && `${query.data.length} 条${isFiltered ? '（已筛选）' : ''}`
  return (
    <Table
      label="资金流水"
      heading={{ title: '资金流水', note }}
      list={list}
      columns={COLUMNS}
      empty="暂无资金流水记录"
    />
  )
}
