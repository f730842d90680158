import { collection, type Db, type Row } from '../core/store'

interface Progress extends Row {
  taskId: number
  chapters: Record<number, unknown>
  result?: { passed: boolean }
  startedAt?: number
  doneAt?: number
  finishedAt?: number
}

type Chapter = Row & { course_id: number; content_type: string; resource_id: number | null }

const tasks = collection<Row & { course_id: number | null; paper_id: number | null }>(
  'academy_tasks',
)
const courses = collection<Row & { paper_id: number | null }>('study_courses')
const chapters = collection<Chapter>('study_chapters', ['course_id'])
const resources = collection<Row & { is_published: boolean }>('study_resources')
const progress = collection<Progress>('academy_progress', ['taskId'])

/** Who had finished a study task was told by what its course had on that day. From here on it is written down. */
export function keepFinished(db: Db) {
  const isShown = ({ content_type, resource_id }: Chapter) =>
    content_type === 'quiz' || db(resources).get(resource_id ?? 0)?.is_published === true
  for (const { id, course_id, paper_id } of db(tasks).list()) {
    const hasExam = paper_id ?? db(courses).get(course_id ?? 0)?.paper_id
    const all = db(chapters).list({ course_id: course_id ?? 0 })
    const shown = all.filter(isShown)
    // Where all is off the shelf by now, who has studied all of it had finished before.
    const asked = shown.length > 0 ? shown : all
    const hasFinished = (record: Progress) =>
      hasExam
        ? record.result?.passed === true
        : asked.length > 0 && asked.every((chapter) => record.chapters[chapter.id])
    const finished = db(progress).list({ taskId: id, finishedAt: undefined }, hasFinished)
    for (const { id, doneAt, startedAt = 0 } of finished) {
      db(progress).update(id, { finishedAt: doneAt ?? startedAt })
    }
  }
}
