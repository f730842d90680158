import type { Course, CourseDetail } from '@/academy/console/courses/course-types'
import { AUTHORS, TEACHERS } from '@/console/shell/rights'
import { badField, ownOr404, Refusal } from '../core/answer'
import type { Caller } from '../core/auth'
import { type Fields, limitedText, requiredText } from '../core/body'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { ANY, type Db } from '../core/store'
import { refuseOutdated, versionOf } from '../core/versions'
import { categoryNameOf, leafId } from './categories'
import {
  allChaptersOf,
  type ChapterRecord,
  type StudyCourseRecord,
  studyChapters,
  studyCourses,
  studyResources,
} from './course-records'
import { refuseTooLarge } from './drawing'
import { difficultyIn, textsIn } from './questions'
import { papers, progressRecords, studyTasks } from './records'
import { addressOf, keyIn } from './resources'

const PATH = '/api/v1/admin/courses'

type Reading = { db: Db; request: Request; now: number }
type Writing = { db: Db; caller: Caller; now: number; body: Fields }

const courseRow = (call: Reading, course: StudyCourseRecord): Course => ({
  ...pick(course, ['id', 'title', 'paper_id', 'status', 'caregiver_tags']),
  cover_url: addressOf(call, course.cover),
  category_name: categoryNameOf(call.db, course.category_id) ?? null,
  chapter_count: call.db(studyChapters).count({ course_id: course.id }),
  paper_title: call.db(papers).get(course.paper_id ?? 0)?.title ?? null,
})

const wholeOf = (db: Db, course: StudyCourseRecord) => [course, ...allChaptersOf(db, course.id)]

const courseDetail = (call: Reading, course: StudyCourseRecord): CourseDetail => ({
  ...courseRow(call, course),
  ...pick(course, ['description', 'category_id']),
  version: versionOf(wholeOf(call.db, course)),
  cover_key: course.cover,
  chapters: allChaptersOf(call.db, course.id).map((chapter) => ({
    ...pick(chapter, [
      'id',
      'title',
      'content_type',
      'resource_id',
      'no_seek',
      'sort_order',
      'quiz_category_id',
      'quiz_count',
      'quiz_difficulty',
    ]),
    resource_title: call.db(studyResources).get(chapter.resource_id ?? 0)?.title,
    quiz_category_name: categoryNameOf(call.db, chapter.quiz_category_id),
  })),
})

const statusIn = (body: Fields) => (body.status === 'published' ? 'published' : 'draft')

function courseIn(call: Writing, before?: StudyCourseRecord): Omit<StudyCourseRecord, 'id'> {
  const { db, body } = call
  const title = requiredText(body.title, 60, '课程标题')
  const paper = db(papers).get(Number(body.paper_id))
  if (body.paper_id && !paper) throw badField('所选试卷不存在，请重新选择')
  return {
    title,
    cover: body.cover_key ? keyIn(call, body.cover_key, [before?.cover ?? null]) : null,
    description: limitedText(body.description, 1000, '课程简介'),
    category_id: leafId(db, body.category_id),
    caregiver_tags: [...new Set(textsIn(body.caregiver_tags))],
    paper_id: paper?.id ?? null,
    status: statusIn(body),
  }
}

/** Of what is sent, a chapter keeps only what its type uses: the rest would hold records in use. */
function chapterIn(db: Db, sent: Fields): Omit<ChapterRecord, 'id' | 'course_id' | 'sort_order'> {
  const title = requiredText(sent.title, 60, '章节标题', '章节缺少标题')
  const count = Math.max(0, Math.trunc(Number(sent.quiz_count)) || 0)
  const difficulty = difficultyIn(sent.quiz_difficulty) ?? 'medium'
  const common = {
    title,
    quiz_count: count,
    quiz_difficulty: difficulty,
    no_seek: sent.content_type === 'video' && sent.no_seek === true,
  }
  if (sent.content_type === 'quiz') {
    const category_id = leafId(db, sent.quiz_category_id)
    if (!category_id || !count) throw badField(`章节「${title}」的随堂测试需选择分类且题量大于 0`)
    refuseTooLarge(db, { category_id, count, difficulty })
    return { ...common, content_type: 'quiz', resource_id: null, quiz_category_id: category_id }
  }
  const resource = db(studyResources).get(Number(sent.resource_id))
  if (!resource || resource.type === 'pdf' || resource.type !== sent.content_type) {
    throw badField(`章节「${title}」关联的资源不存在或类型不符`)
  }
  return {
    ...common,
    content_type: resource.type,
    resource_id: resource.id,
    quiz_category_id: null,
  }
}

/**
 * Gives a course exactly the chapters that are sent. One that keeps its id keeps what caregivers
 * have done of it.
 */
function setChapters(db: Db, course_id: number, sent: unknown) {
  const left = new Set(allChaptersOf(db, course_id).map(({ id }) => id))
  for (const [sort_order, entry] of (Array.isArray(sent) ? sent : []).entries()) {
    const chapter = { ...chapterIn(db, entry ?? {}), course_id, sort_order }
    if (left.delete(entry.id)) db(studyChapters).update(entry.id, chapter)
    else db(studyChapters).insert(chapter)
  }
  for (const id of left) db(studyChapters).remove(id)
}

/**
 * Attempts at a course's old exam are none at its new one. Who has passed has finished the course, and
 * keeps that.
 */
function forgetAttempts(db: Db, course_id: number) {
  const fresh = { attempts: 0, result: undefined, openAttempt: undefined }
  for (const { id: taskId } of db(studyTasks).list({ course_id })) {
    const records = db(progressRecords).list({ taskId }, ({ result }) => !result?.passed)
    for (const { id } of records) db(progressRecords).update(id, fresh)
  }
}

const courseWith = (db: Db, id: unknown) => ownOr404(db(studyCourses).get(Number(id)), () => true)

export const academyCourses: Area = {
  name: 'academy-courses',
  routes(api) {
    api.get(PATH, TEACHERS, (call) => {
      const { db, query } = call
      const keyword = (query.get('keyword') ?? '').trim().toLowerCase()
      const status = query.get('status')
      const { list } = db(studyCourses).page({
        where: { category_id: Number(query.get('category_id')) || ANY },
        fits: (one) =>
          (!status || one.status === status) && one.title.toLowerCase().includes(keyword),
      })
      return { list: list.map((course) => courseRow(call, course)) }
    })

    api.get(`${PATH}/:id`, TEACHERS, (call) =>
      courseDetail(call, courseWith(call.db, call.params.id)),
    )

    api.post(PATH, { ...AUTHORS, action: '新增学堂课程' }, (call) => {
      const { id } = call.db(studyCourses).insert(courseIn(call))
      setChapters(call.db, id, call.body.chapters)
      return { id }
    })

    api.put(`${PATH}/:id`, { ...AUTHORS, action: '编辑学堂课程' }, (call) => {
      const { db, body } = call
      const before = courseWith(db, call.params.id)
      refuseOutdated(call.request, wholeOf(db, before))
      const isWhole = 'chapters' in body
      db(studyCourses).update(
        before.id,
        isWhole ? courseIn(call, before) : { status: statusIn(body) },
      )
      if (isWhole) setChapters(db, before.id, body.chapters)
      if (courseWith(db, before.id).paper_id !== before.paper_id) forgetAttempts(db, before.id)
    })

    api.delete(`${PATH}/:id`, { ...AUTHORS, action: '删除学堂课程' }, ({ db, params }) => {
      const { id } = courseWith(db, params.id)
      const task = db(studyTasks).find({ course_id: id })
      if (task) throw new Refusal(409, 'IN_USE', `任务「${task.title}」正在使用该课程，无法删除`)
      setChapters(db, id, [])
      db(studyCourses).remove(id)
    })
  },
}
