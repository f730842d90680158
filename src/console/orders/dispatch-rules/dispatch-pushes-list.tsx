import { type Column, dotted, Line, Table, useList } from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { StatusPill } from '@/core/ui/status-pill'
import { dispatchPushes } from '../order-requests'
import type { DispatchPush } from '../order-types'
import { PUSH_RESULT } from './push-result'

const COLUMNS: Column<DispatchPush>[] = [
  { title: '推送', width: 240, main: true, cell: (push) => <PushRecordRow push={push} /> },
  {
    title: '结果',
    width: 104,
    align: 'end',
    cell: ({ result }) => <StatusPill status={PUSH_RESULT[result] ?? result} />,
  },
]

export function DispatchPushesList() {
  const list = useList(dispatchPushes, {})
  return (
    <Table
      label="派单推送记录"
      heading={{
        title: list.rows ? `派单推送记录（${list.total}）` : '派单推送记录',
        note: '后台定向推送给护理员的留痕：推给了谁、结果如何',
      }}
      list={list}
      columns={COLUMNS}
      empty="暂无推送记录"
    />
  )
}

function PushRecordRow({ push }: { push: DispatchPush }) {
  const who = push.caregiver_name || push.caregiver_phone || '-'
  return (
    <>
      <Line>
        订单 #{push.order_id} · 护理员 #{push.caregiver_id} · {who}
      </Line>
      <Line quiet>{dotted(fmtDateTime(push.created_at), push.distance_label)}</Line>
    </>
  )
}
