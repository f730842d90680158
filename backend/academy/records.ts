import type { AssignScope, Difficulty } from '@/academy/console/academy-types'
import type { ExamResult, StudyQuestion } from '@/academy/study-types'
import { collection, type Row } from '../core/store'

export const DIFFICULTIES = { easy: '简单', medium: '中等', hard: '困难' } as const

interface CategoryRecord extends Row {
  name: string
  parent_id: number | null
}

export const questionCategories = collection<CategoryRecord>('academy_categories', ['parent_id'])

export interface QuestionRecord extends Row {
  category_id: number | null
  qualification_type: string
  type: 'single' | 'multiple'
  content: string
  options: string[]
  answers: string[]
  explanation: string
  is_required: boolean
  difficulty: Difficulty
  knowledge_tags: string[]
}

export const questions = collection<QuestionRecord>('academy_questions', ['category_id'])

/** How many questions of a leaf a random paper or a chapter's quiz draws by chance. */
export interface Draw {
  category_id: number
  count: number
  /** Null draws questions of every difficulty. */
  difficulty: Difficulty | null
}

export interface PaperRecord extends Row {
  title: string
  description: string
  category_id: number | null
  pass_score: number
  time_limit_min: number
  retry_times: number
  shuffle_questions: boolean
  shuffle_options: boolean
  is_active: boolean
  /** A fixed paper has these, in its order; a random one has `draw`. */
  questionIds: number[]
  draw?: Draw
}

export const papers = collection<PaperRecord>('academy_papers')

export interface TaskRecord extends Row, Required<AssignScope> {
  /** The city whose task it is. Those of headquarters have none. */
  city_id?: number
  title: string
  /** A task binds a course or a paper: the other id is null. */
  course_id: number | null
  paper_id: number | null
  startAt: number | null
  endAt: number | null
  /** The field is only handed back: `is_active` alone decides. */
  status: string
  is_active: boolean
}

export const studyTasks = collection<TaskRecord>('academy_tasks')

/** How far one caregiver is with one task. `progress.ts` tells what follows from it. */
export interface ProgressRecord extends Row {
  taskId: number
  accountId: number
  startedAt?: number
  /** The completed chapters by their ids, a quiz with its latest score. */
  chapters: Record<number, { quizScore?: number }>
  /** How many attempts are over. */
  attempts: number
  /** When she finished the task. That stays so, whatever staff change of its course. */
  finishedAt?: number
  openAttempt?: { questions: StudyQuestion[]; passScore: number; endsAt: number }
  /** The result of the latest attempt that is over. */
  result?: ExamResult
  /** She takes no orders because of this task. */
  frozen?: boolean
}

export const progressRecords = collection<ProgressRecord>('academy_progress', [
  'taskId',
  'accountId',
  'frozen',
])

/** A certificate outlives its task. */
export interface TrainingCertificate extends Row {
  accountId: number
  taskId: number
  task_title: string
  cert_no: string
  score: number
  issuedAt: number
}

export const trainingCertificates = collection<TrainingCertificate>('academy_certificates', [
  'accountId',
])

/** What each caregiver has earned by passing, under her account's id. */
export const studyPoints = collection<Row & { points: number }>('academy_points')
