import {
  Button,
  Drawer,
  dotted,
  Facts,
  Figures,
  FormGroup,
  fmtAmount,
  Inline,
  Line,
  Loaded,
  Notice,
  Timeline,
} from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { StatusPill } from '@/core/ui/status-pill'
import { useVouchers } from './use-vouchers'
import { withdrawalDetail } from './withdrawal-requests'
import { boardStatusOf } from './withdrawal-rules'
import type { ApprovalNode, WithdrawalDetail } from './withdrawal-types'

export function WithdrawalDrawer({ id, onClose }: { id: number; onClose: () => void }) {
  const query = useScreenQuery(withdrawalDetail(id))
  return (
    <Drawer
      title="提现审批详情"
      beside={query.data && <StatusPill status={boardStatusOf(query.data)} />}
      onClose={onClose}
    >
      <Loaded query={query}>{(withdrawal) => <Details {...withdrawal} />}</Loaded>
    </Drawer>
  )
}

const entryOf = (
  { label = '', ok, operatorName = '', operatedAt, opinion }: ApprovalNode,
  id: number,
) => ({
  id,
  title: label,
  time: fmtDateTime(operatedAt),
  text: operatorName,
  remark: opinion && `“${opinion}”`,
  dot: ok ? ('success' as const) : ('danger' as const),
})

function Details(one: WithdrawalDetail) {
  const { id, paid_at, reject_reason, approvals, voucher_url, transfer_proof_url } = one
  const { view } = useVouchers()
  const account = dotted(one.account_label, one.account_bank_name || '—', one.account_no_masked)
  return (
    <>
      <Facts
        facts={[
          { label: '护工', value: one.caregiver_name || '未命名' },
          { label: '手机号', value: one.caregiver_phone || '—' },
          { label: '申请时间', value: fmtDateTime(one.created_at) },
          { label: '打款时间', value: paid_at ? fmtDateTime(paid_at) : '—' },
          { label: '流水号', value: one.channel_order_no || one.biz_no || '—', wide: true },
        ]}
      />
      <Figures figures={[{ label: '提现金额', value: fmtAmount(one.amount), tone: 'price' }]} />
      <Facts facts={[{ label: '收款账户', value: account, wide: true }]} />
      {reject_reason ? <Notice tone="danger">{`驳回原因：${reject_reason}`}</Notice> : null}
      <FormGroup title="审批流时间线">
        {approvals?.length ? (
          <Timeline entries={approvals.map(entryOf)} />
        ) : (
          <Line tone="muted">暂无审批记录</Line>
        )}
      </FormGroup>
      {voucher_url || transfer_proof_url ? (
        <FormGroup title="打款凭证">
          <Inline>
            {voucher_url ? (
              <Button label="查看凭证大图" onPress={() => view(id, 'voucher_url')} />
            ) : null}
            {transfer_proof_url ? (
              <Button label="打款回单" onPress={() => view(id, 'transfer_proof_url')} />
            ) : null}
          </Inline>
        </FormGroup>
      ) : null}
    </>
  )
}
