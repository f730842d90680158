import { type Column, Composed, Inline, Line } from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import type { StatusEntry } from '@/core/status/status'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import type { LivenessDispatchCandidate, LivenessDispatchTask } from './recheck-types'

export const isFree = (one: LivenessDispatchCandidate) =>
  !one.pending_review && !one.dispatch_reason

export const CANDIDATE_COLUMNS: Column<LivenessDispatchCandidate>[] = [
  {
    title: '护理员',
    width: 280,
    main: true,
    cell: (one) => (
      <>
        <Line tone={isFree(one) ? 'ink' : 'muted'}>
          {one.name || '护理员'} · {one.phone}
        </Line>
        <Line quiet>
          <Composed
            parts={[
              one.city_name || '-',
              `完单 ${one.liveness_pass_orders ?? 0} 单`,
              one.liveness_verified_at
                ? `上次认证 ${fmtDateTime(one.liveness_verified_at)}`
                : '从未活体认证',
            ]}
          />
        </Line>
      </>
    ),
  },
  {
    title: '状态',
    width: 84,
    cell: (one) =>
      one.pending_review ? (
        <StatusPill status={{ text: '审核中', tone: 'warning' }} />
      ) : one.dispatch_reason ? (
        <StatusPill status={{ text: '已派发', tone: 'brand' }} />
      ) : null,
  },
]

const TASK_STATUS = {
  pending: { text: '待完成', tone: 'warning' },
  completed: { text: '已完成', tone: 'success' },
  cancelled: { text: '已取消', tone: 'muted' },
} as const satisfies Record<string, StatusEntry>

export const TASK_COLUMNS: Column<LivenessDispatchTask>[] = [
  {
    title: '任务',
    width: 200,
    main: true,
    cell: (task) => (
      <>
        <Line>
          {task.caregiver_name} · {task.caregiver_phone}
        </Line>
        <Line>{task.reason}</Line>
        <Line quiet>
          <Composed
            parts={[`派发于 ${fmtDateTime(task.created_at)}`, `限时 ${task.deadline_hours} 小时`]}
          />
        </Line>
      </>
    ),
  },
  {
    title: '状态',
    width: 144,
    align: 'end',
    cell: ({ status, overdue }) => (
      <Inline>
        {overdue && status === 'pending' ? <Tag text="已逾期" tone="danger" /> : null}
        <StatusPill status={TASK_STATUS[status] ?? TASK_STATUS.pending} />
      </Inline>
    ),
  },
]
