import { type Column, fmtAmount, Line, Table, useOpened, useWholeList } from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import type { Loadable } from '@/core/query/query-view'
import type { StatusEntry } from '@/core/status/status'
import { StatusPill } from '@/core/ui/status-pill'
import type { FundWithdrawal } from './fund-types'
import { RejectForm } from './reject-form'
import type { FundWrites } from './use-fund-writes'

const STATUSES = new Map<string, StatusEntry>([
  ['pending', { text: '待审核', tone: 'warning' }],
  ['approved', { text: '审核通过', tone: 'success' }],
  ['rejected', { text: '驳回', tone: 'danger' }],
])

const COLUMNS: Column<FundWithdrawal>[] = [
  {
    title: '申请',
    width: 180,
    cell: ({ amount }) => <Line strong>提现 {fmtAmount(amount)}</Line>,
  },
  { title: '时间', width: 160, cell: ({ created_at }) => fmtDateTime(created_at) },
  {
    title: '状态',
    width: 140,
    main: true,
    cell: ({ status }) => (
      <StatusPill status={STATUSES.get(status) ?? { text: status, tone: 'danger' }} />
    ),
  },
]

const isPending = ({ status }: FundWithdrawal) => status === 'pending'

type Props = {
  query: Loadable<FundWithdrawal[]>
  canDecide: boolean
  writes: FundWrites
  /** Opens the finance page, for those who may. */
  onGoFinance?: (withdrawalId: number) => void
}

export function WithdrawalsTable({ query, canDecide, writes, onGoFinance }: Props) {
  const list = useWholeList(query, (all) => all, {}, { pageSize: 5 })
  const rejecting = useOpened<number>()
  const { decide, isBusy } = writes
  const pending = query.data?.filter(isPending)
  const first = pending?.[0]

  function noteOf(withdrawal: FundWithdrawal) {
    const { id, status, reject_reason } = withdrawal
    if (status === 'rejected' && reject_reason) {
      return <Line quiet tone="danger">{`驳回原因：${reject_reason}`}</Line>
    }
    return (
      isPending(withdrawal) &&
      rejecting.item === id && (
        <RejectForm
          missing="驳回原因不能为空"
          disabled={isBusy}
          onReject={(reason) => decide({ withdrawal, reason })}
          onClose={rejecting.close}
        />
      )
    )
  }

  return (
    <Table
      label="提现申请"
      heading={{
        title: '提现申请审核',
        note: pending && `${pending.length} 笔待审核`,
        actions: [
          canDecide &&
            first &&
            onGoFinance && { label: '去财务处理', onPress: () => onGoFinance(first.id) },
        ],
      }}
      list={list}
      columns={COLUMNS}
      empty="暂无提现申请记录"
      note={noteOf}
      actionsWidth={240}
      insteadOfActions={(withdrawal) =>
        isPending(withdrawal) && !canDecide && <Line quiet>审批与打款请到 财务管理-资金管理</Line>
      }
      actions={(withdrawal) =>
        isPending(withdrawal)
          ? [
              { label: '审核通过', disabled: isBusy, onPress: () => decide({ withdrawal }) },
              {
                label: '驳回',
                kind: 'danger',
                disabled: isBusy,
                onPress: () => rejecting.open(withdrawal.id),
              },
            ]
          : []
      }
    />
  )
}
