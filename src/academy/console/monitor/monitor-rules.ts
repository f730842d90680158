import type { Stat } from '@/console/kit'
import { serverNow } from '@/core/api/server-clock'
import { fmtDateTime, momentOf } from '@/core/format/format'
import type { StatusEntry } from '@/core/status/status'
import type { StudyTaskMember, StudyTaskProgress } from './monitor-types'

export const isExam = (task: StudyTaskProgress) => task.target_type === 'paper'

export const timeOrDash = (time: string | null) => (time ? fmtDateTime(time) : '—')

export const targetOf = (task: StudyTaskProgress) =>
  isExam(task) ? task.paper_title || '未绑定试卷' : task.course_title || '未绑定课程'

export const windowOf = ({ start_at, end_at, is_active }: StudyTaskProgress) =>
  `时间：${timeOrDash(start_at)} ~ ${timeOrDash(end_at)}${is_active === true ? '' : '（已停用）'}`

/** Says whether those who have not finished a task are late at all. */
export function deadlineOf({ end_at }: StudyTaskProgress) {
  if (!end_at) return '任务没有截止时间。'
  return momentOf(end_at).valueOf() > serverNow()
    ? `任务尚未截止，截止时间为 ${fmtDateTime(end_at)}。`
    : `任务已于 ${fmtDateTime(end_at)} 截止。`
}

export const countersOf = (task: StudyTaskProgress): Stat[] =>
  isExam(task)
    ? [
        { label: '已考', value: task.attended_count },
        { label: '未考', value: task.not_attended_count, tone: 'warning' },
        { label: '及格', value: task.passed_count, tone: 'success' },
        { label: '不及格', value: task.failed_count, tone: 'danger' },
      ]
    : [
        { label: '已学', value: task.learned_count, tone: 'success' },
        { label: '未学', value: task.not_learned_count, tone: 'warning' },
        { label: '总人数', value: task.total_records },
      ]

export function rateOf(task: StudyTaskProgress) {
  const rate = (isExam(task) ? task.attendance_rate : task.completion_rate) ?? 0
  const fill = Math.min(100, Math.max(0, rate))
  return { label: isExam(task) ? '参考率' : '完成率', text: `${rate}%`, fill }
}

export function memberStatus({ status }: StudyTaskMember): StatusEntry {
  if (status === 'completed') return { text: '已完成', tone: 'success' }
  if (status === 'in_progress') return { text: '进行中', tone: 'info' }
  return { text: '未开始', tone: 'muted' }
}

export function memberPass({ passed, started_at }: StudyTaskMember, task: StudyTaskProgress) {
  if (passed === true) return { text: '及格', tone: 'success' } as const
  if (passed === false) return { text: '未及格', tone: 'danger' } as const
  return { text: isExam(task) ? (started_at ? '未出结果' : '未参考') : '—', tone: 'muted' } as const
}
