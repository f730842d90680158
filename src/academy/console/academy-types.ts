export type Difficulty = 'easy' | 'medium' | 'hard'

export interface ExamQuestion {
  id: number
  version?: string
  /** The name of the leaf in the category tree, or "通用". */
  category?: string
  category_id?: number | null
  qualification_type?: string
  type: 'single' | 'multiple'
  content: string
  options: string[]
  /** The texts of the right options. */
  answers: string[]
  explanation?: string
  is_required?: boolean
  difficulty?: Difficulty
  knowledge_tags?: string[]
}

/** A node of the academy's one tree. Only leaves carry anything. */
export interface QuestionCategory {
  id: number
  name: string
  children?: QuestionCategory[]
}

export interface QuestionImportResult {
  success: number
  failed: number
  errors?: { row: number; message: string }[]
}

export interface ExamPaper {
  id: number
  version?: string
  title: string
  description?: string
  mode: 'fixed' | 'random'
  category_id?: number | null
  category_name?: string
  pass_score?: number
  time_limit_min?: number
  retry_times?: number
  shuffle_questions?: boolean
  shuffle_options?: boolean
  is_active?: boolean
  random_category_id?: number | null
  random_category_name?: string
  random_count?: number
  random_difficulty?: Difficulty | null
  question_count?: number
  /** The questions of a paper. A list of papers leaves them out. */
  questions?: ExamQuestion[]
}

/** The caregivers whom a task is for. An empty filter restricts nothing. */
export interface AssignScope {
  assign_scope: 'all' | 'filtered'
  assign_city_ids?: number[]
  assign_levels?: string[]
  assign_tags?: string[]
}

export interface StudyTaskBody extends AssignScope {
  title: string
  target_type: 'course' | 'paper'
  course_id?: number | null
  paper_id?: number | null
  start_at?: string | null
  end_at?: string | null
  status: string
  is_active: boolean
}

export interface StudyTask extends StudyTaskBody {
  id: number
  version?: string
  course_title?: string
  paper_title?: string
  target_count: number
  completed_count?: number
  total_records?: number
  /** Headquarters' task: a city follows it up, but does not change it. */
  is_locked?: boolean
}

export interface StudyTaskRecord {
  id: number
  caregiver_name?: string
  caregiver_phone?: string
  city_name?: string
  current_level?: string
  /** "pending", "in_progress" or "completed". */
  status: string
}

export interface StudyAssignOptions {
  cities?: { id: number; name: string }[]
  levels?: string[]
  tags?: string[]
}
