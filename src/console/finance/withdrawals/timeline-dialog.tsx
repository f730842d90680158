import { Dialog, EmptyState, Line, Loaded, Loading, Timeline } from '@/console/kit'
import { fmtDateTime, fmtYuan } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { approvalNodes } from './withdrawal-requests'
import { whoOf } from './withdrawal-rules'
import type { ApprovalNode, Withdrawal } from './withdrawal-types'

function entryOf({ node, label, ok, operatorName, operatedAt, opinion }: ApprovalNode, id: number) {
  const verdict = ok == null ? '' : ok ? '（通过）' : '（驳回）'
  return {
    id,
    title: label || node,
    time: operatedAt && fmtDateTime(operatedAt),
    text: `操作人：${operatorName || '—'}${verdict}`,
    remark: opinion && `意见：${opinion}`,
    danger: ok === false,
  }
}

type Props = { withdrawal: Withdrawal; onClose: () => void }

export function TimelineDialog({ withdrawal, onClose }: Props) {
  const query = useScreenQuery(approvalNodes(withdrawal.id))
  return (
    <Dialog title="提现审批时间线" onClose={onClose}>
      <Line tone="muted">{`${whoOf(withdrawal)}· ${fmtYuan(withdrawal.amount)}`}</Line>
      <Loaded query={query} loading={<Loading text="加载审批节点中…" />}>
        {(nodes) =>
          nodes.length > 0 ? (
            <Timeline entries={nodes.map(entryOf)} />
          ) : (
            <EmptyState title="暂无审批记录" />
          )
        }
      </Loaded>
    </Dialog>
  )
}
