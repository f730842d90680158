import { type Column, ConsolePage, Line, Table } from '@/console/kit'
import { joinAddress } from '@/core/format/address'
import { useAction } from '@/core/query/use-action'
import { StatusPill } from '@/core/ui/status-pill'
import { dayOf, entryFor } from '../shown'
import { useRows } from '../use-rows'
import { medicalOrders, moveMedicalOrder } from './order-requests'
import type { MedicalOrder, MedicalOrderStatus } from './work-order-types'

const STATUS_LABEL: Record<MedicalOrderStatus, string> = {
  pending_payment: '待支付',
  pending_assessment: '待医生评估',
  pending_dispatch: '待派单',
  dispatched: '已派单',
  checked_in: '上门签到',
  in_service: '服务中',
  completed: '服务完成',
  refunded: '已退款',
  cancelled: '已取消',
  rejected: '已驳回',
}

const MOVES: [from: MedicalOrderStatus, label: string, to: MedicalOrderStatus][] = [
  ['pending_payment', '进入评估', 'pending_assessment'],
  ['pending_payment', '开始派单', 'pending_dispatch'],
  ['pending_payment', '取消', 'cancelled'],
  ['pending_assessment', '评估通过·派单', 'pending_dispatch'],
  ['pending_assessment', '现场评估驳回', 'rejected'],
  ['pending_dispatch', '派单', 'dispatched'],
  ['pending_dispatch', '取消', 'cancelled'],
  ['dispatched', '上门签到', 'checked_in'],
  ['dispatched', '取消', 'cancelled'],
  ['checked_in', '开始服务', 'in_service'],
  ['checked_in', '取消', 'cancelled'],
  ['in_service', '完成服务', 'completed'],
]

const REJECTION = {
  title: '现场评估驳回',
  text: '确认将工单驳回并终止？',
  yes: '确认驳回',
  danger: true,
} as const

const CANCELLATION = {
  title: '取消工单',
  text: '确认取消该工单？家属已支付的款项将原路退回。',
  yes: '确认取消',
  danger: true,
} as const

/** What a move asks first. Nothing is lost with an order that is not paid. */
function questionOf({ from, to }: Move) {
  if (to === 'rejected') return REJECTION
  return to === 'cancelled' && from !== 'pending_payment' ? CANCELLATION : undefined
}

const COLUMNS: Column<MedicalOrder>[] = [
  {
    title: '工单',
    width: 210,
    main: true,
    cell: ({ id, order_no, order_id, created_at }) => (
      <>
        <Line strong>{`医疗工单 #${id}`}</Line>
        <Line quiet>{`关联订单：${order_no || (order_id ?? '-')}`}</Line>
        <Line quiet>{`创建：${dayOf(created_at)}`}</Line>
      </>
    ),
  },
  {
    title: '状态',
    width: 120,
    cell: ({ status }) => (
      <StatusPill status={{ text: entryFor(STATUS_LABEL, status), tone: 'brand' }} />
    ),
  },
  {
    title: '服务对象',
    width: 140,
    cell: ({ patient_id, risk_level, service_form }) => (
      <>
        <Line>{`老人 #${patient_id ?? '-'}`}</Line>
        <Line quiet>{`风险：${risk_level || '-'}`}</Line>
        <Line quiet>{`服务形式：${service_form || '-'}`}</Line>
      </>
    ),
  },
  {
    title: '上门安排',
    width: 270,
    cell: ({ visit }) =>
      visit ? (
        <>
          <Line strong>{visit.time}</Line>
          <Line>{joinAddress(visit.address)}</Line>
          {visit.note ? <Line quiet>{`备注：${visit.note}`}</Line> : null}
        </>
      ) : (
        '-'
      ),
  },
]

type Move = { id: number; from: string; to: MedicalOrderStatus }

export function HospitalOrdersScreen() {
  const list = useRows(medicalOrders(100))
  const move = useAction(
    async ({ id, to }: Move) => {
      await moveMedicalOrder(id, to)
      // The old button is not to be pressed again while the new status is on its way.
      await list.query.refetch()
    },
    { confirm: questionOf, failed: '操作失败' },
  )
  return (
    <ConsolePage
      title="独立医疗工单池"
      subtitle="医疗工单与家政订单隔离，独立状态机流转（含现场评估驳回）"
    >
      <Table
        label="医疗工单"
        list={list}
        columns={COLUMNS}
        empty="本机构暂无医疗工单"
        emptyIcon="clipboard-list"
        actionsWidth={236}
        actions={({ id, status }) =>
          MOVES.filter(([from]) => from === status).map(([, label, to]) => ({
            label,
            kind: to === 'rejected' ? 'danger' : 'text',
            busy: move.input?.id === id && move.input.to === to,
            disabled: move.isBusy,
            onPress: () => move.run({ id, from: status, to }),
          }))
        }
      />
    </ConsolePage>
  )
}
