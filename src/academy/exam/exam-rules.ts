import type { CaregiverStudyDetail } from '../study-types'

const hasAttemptsLeft = ({ used_retry = 0, retry_times = 0 }: CaregiverStudyDetail) =>
  used_retry <= retry_times

export const canRetake = (detail: CaregiverStudyDetail) =>
  !detail.expired && hasAttemptsLeft(detail)

/** Why she cannot start; nothing when she can. */
export function startNote(detail: CaregiverStudyDetail) {
  if (detail.passed) return '已通过本考试'
  if (detail.expired) return '任务已截止，不能再考试'
  if (detail.target_type !== 'paper' && detail.can_exam === false) return '完成全部章节后可参加考试'
  return hasAttemptsLeft(detail) ? undefined : '已用尽答题次数'
}

export function handInQuestion(answered: number, total: number) {
  const open = answered < total ? `，还有 ${total - answered} 题未作答` : ''
  return `已答 ${answered}/${total} 题${open}，确定交卷吗？`
}
