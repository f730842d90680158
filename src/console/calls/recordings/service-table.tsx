import { type Column, Line, type List, Table } from '@/console/kit'
import { StatusPill } from '@/core/ui/status-pill'
import { serviceAddress } from '../call-requests'
import type { ServiceRecordingItem } from '../call-types'
import { fmtDuration, fmtTime, orderText } from './recording-texts'
import { usePlayback } from './use-playback'

const COLUMNS: Column<ServiceRecordingItem>[] = [
  { title: '录音', width: 130, cell: ({ id }) => <Line strong>服务录音 #{id}</Line> },
  { title: '订单', width: 250, cell: orderText },
  {
    title: '上传',
    width: 320,
    main: true,
    cell: ({ caregiverName, durationSec, uploadedAt }) =>
      `护理员 ${caregiverName} · 时长 ${fmtDuration(durationSec)} · 上传于 ${fmtTime(uploadedAt)}`,
  },
  {
    title: '状态',
    width: 96,
    cell: ({ hasFile }) => (
      <StatusPill status={hasFile ? { text: '已归档', tone: 'success' } : '未归档'} />
    ),
  },
]

export function ServiceTable({ list }: { list: List<ServiceRecordingItem> }) {
  const buttonsOf = usePlayback('service-recordings')
  return (
    <Table
      label="服务录音"
      list={list}
      columns={COLUMNS}
      empty="暂无服务录音（护理端完工上传后在此归档）"
      actionsWidth={160}
      actions={({ id }) => buttonsOf(id, serviceAddress(id))}
      insteadOfActions={({ hasFile }) => !hasFile && <Line tone="muted">未归档</Line>}
    />
  )
}
