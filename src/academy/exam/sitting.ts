import { serverNow } from '@/core/api/server-clock'
import { storedJson } from '@/core/storage/stored-json'
import { startExam } from '../study-requests'
import type { Answers, StudyQuestion } from '../study-types'

/** An exam under way. */
export interface Sitting {
  taskId: number
  questions: StudyQuestion[]
  /** When the time is up, by the backend's clock. */
  endsAt: number
  /** What she had answered before the app was closed. */
  answers: Answers
  /** Where the device keeps her answers. */
  storeKey: string
}

/** Starts an attempt, or takes up the open one with the answers that were given in it. */
export async function beginSitting(taskId: number, caregiverId: unknown): Promise<Sitting> {
  const { questions = [], time_limit_min, remaining_seconds } = await startExam(taskId)
  const endsAt = serverNow() + 1000 * (remaining_seconds ?? (time_limit_min ?? 30) * 60)
  const storeKey = `study_exam_answers:${caregiverId}:${taskId}`
  const kept = typeof remaining_seconds === 'number' ? await storedJson.get(storeKey) : null
  const answers: Answers = {}
  for (const { question_id, options } of questions) {
    const chosen = (kept as Record<number, unknown> | null)?.[question_id]
    if (Array.isArray(chosen)) answers[question_id] = chosen.filter((one) => options.includes(one))
  }
  return { taskId, questions, endsAt, answers, storeKey }
}
