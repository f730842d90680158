import { collection, type Db, type Row } from '../core/store'

/** Teaching material. Its files are keys in the storage, or paths of what comes with the platform. */
export interface ResourceRecord extends Row {
  title: string
  type: 'video' | 'article' | 'pdf'
  category_id: number | null
  knowledge_tags: string[]
  cover: string | null
  file: string | null
  content: string | null
  images: string[]
  /** In seconds, as it was typed. */
  duration: number | null
  no_seek: boolean
  is_published: boolean
  /** Of a video's file: when its transcoding ends, and its length, unless it is no video. */
  transcode?: { until: number; seconds?: number }
}

export const studyResources = collection<ResourceRecord>('study_resources')

export interface StudyCourseRecord extends Row {
  title: string
  cover: string | null
  description: string
  category_id: number | null
  caregiver_tags: string[]
  /** Its final exam. */
  paper_id: number | null
  status: 'draft' | 'published'
}

export const studyCourses = collection<StudyCourseRecord>('study_courses')

export interface ChapterRecord extends Row {
  course_id: number
  title: string
  content_type: 'video' | 'article' | 'quiz'
  resource_id: number | null
  no_seek: boolean
  quiz_category_id: number | null
  quiz_count: number
  quiz_difficulty: 'easy' | 'medium' | 'hard'
  sort_order: number
}

export const studyChapters = collection<ChapterRecord>('study_chapters', ['course_id'])

/** A course's chapters in their order. */
export const allChaptersOf = (db: Db, course_id: number) =>
  db(studyChapters)
    .list({ course_id })
    .sort((a, b) => a.sort_order - b.sort_order)

/**
 * A course's chapters as a caregiver gets them: one whose resource is off the shelf is left out.
 */
export const shownChaptersOf = (db: Db, courseId: number) =>
  allChaptersOf(db, courseId).filter(
    ({ content_type, resource_id }) =>
      content_type === 'quiz' || db(studyResources).get(resource_id ?? 0)?.is_published,
  )

/** Why a category of the question tree cannot go, as far as resources and courses know. */
export function materialUseOfCategory(db: Db, id: number) {
  const resource = db(studyResources).find({ category_id: id })
  if (resource) return `资源「${resource.title}」`
  const quiz = db(studyChapters).find({ content_type: 'quiz', quiz_category_id: id })
  const course =
    db(studyCourses).find({ category_id: id }) ?? db(studyCourses).get(quiz?.course_id ?? 0)
  return course && `课程「${course.title}」`
}
