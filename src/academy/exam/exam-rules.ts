import type { CaregiverStudyDetail } from '../study-types'

export const hasAttemptsLeft = ({ used_retry = 0, retry_times = 0 }: CaregiverStudyDetail) =>
  used_retry <= retry_times

/** Why she cannot start; nothing when she can. */
export function startNote(detail: CaregiverStudyDetail) {
  if (detail.passed) return '已通过本考试'
  if (detail.target_type !== 'paper' && detail.can_exam === false) return '完成全部章节后可参加考试'
  return hasAttemptsLeft(detail) ? undefined : '已用尽答题次数'
}

export function handInQuestion(answered: number, total: number) {
  const open = answered < total ? `，还有 ${total - answered} 题未作答` : ''
  return `已答 ${answered}/${total} 题${open}，确定交卷吗？`
}
