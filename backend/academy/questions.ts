import { CLASSROOMS } from '@/academy/classrooms'
import type { Difficulty, ExamQuestion } from '@/academy/console/academy-types'
import { AUTHORS, TEACHERS } from '@/console/shell/rights'
import { badField, ownOr404, Refusal } from '../core/answer'
import { type Fields, limitedText, requiredText, trimmedText } from '../core/body'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { refuseOutdated, versionOf } from '../core/versions'
import { categoryNameOf, leafId } from './categories'
import { studyChapters, studyCourses } from './course-records'
import { drawableQuestions } from './drawing'
import { DIFFICULTIES, type Draw, papers, type QuestionRecord, questions } from './records'

export const QUESTIONS = '/api/v1/admin/exam-questions'

/** The texts of a list, trimmed; empty ones are dropped. */
export const textsIn = (sent: unknown) =>
  (Array.isArray(sent) ? sent : []).map(trimmedText).filter(Boolean)

export const difficultyIn = (sent: unknown) =>
  (Object.keys(DIFFICULTIES) as Difficulty[]).find((key) => key === sent) ?? null

export function questionIn(db: Db, body: Fields): Omit<QuestionRecord, 'id'> {
  const content = requiredText(body.content, 500, '题目内容', '请输入题目内容')
  const options = textsIn(body.options)
  if (options.length < 2) throw badField('至少填写两个选项')
  // An option's text is its answer value.
  if (new Set(options).size < options.length) throw badField('选项内容不能重复')
  const answers = [...new Set(textsIn(body.answers))]
  if (answers.length === 0) throw badField('请选择正确答案')
  if (!answers.every((one) => options.includes(one))) throw badField('正确答案必须是选项之一')
  const type = body.type === 'multiple' ? 'multiple' : 'single'
  if (type === 'single' && answers.length > 1) throw badField('单选题只能有一个正确答案')
  return {
    category_id: leafId(db, body.category_id),
    qualification_type:
      Object.keys(CLASSROOMS).find((key) => key === body.qualification_type) ?? 'nursing_aide',
    type,
    content,
    options,
    answers,
    explanation: limitedText(body.explanation, 1000, '答案解析'),
    is_required: body.is_required === true,
    difficulty: difficultyIn(body.difficulty) ?? 'medium',
    knowledge_tags: [...new Set(textsIn(body.knowledge_tags))],
  }
}

export const questionRow = (db: Db, question: QuestionRecord): ExamQuestion => ({
  ...pick(question, [
    'id',
    'category_id',
    'qualification_type',
    'type',
    'content',
    'options',
    'answers',
    'explanation',
    'is_required',
    'difficulty',
    'knowledge_tags',
  ]),
  category: categoryNameOf(db, question.category_id) ?? '通用',
  version: versionOf(question),
})

/**
 * Refuses to take a question from its leaf or its difficulty when those who draw there would no
 * longer find enough.
 */
function refuseStarved(db: Db, { category_id }: QuestionRecord) {
  if (category_id === null) return
  const starves = (draw: Draw) => drawableQuestions(db, draw).length < draw.count
  const paper = db(papers).find(({ draw }) => draw?.category_id === category_id && starves(draw))
  const quiz = db(studyChapters).find(
    { content_type: 'quiz', quiz_category_id: category_id },
    (one) => starves({ category_id, count: one.quiz_count, difficulty: one.quiz_difficulty }),
  )
  const course = db(studyCourses).get(quiz?.course_id ?? 0)
  const user = paper ? `试卷「${paper.title}」` : course && `课程「${course.title}」`
  if (user) throw new Refusal(409, 'IN_USE', `${user}从该分类抽题，剩余题目将不足，请先补充题目`)
}

const questionWith = (db: Db, id: unknown) => ownOr404(db(questions).get(Number(id)), () => true)

export const questionBank: Area = {
  name: 'academy-questions',
  routes(api) {
    api.get(QUESTIONS, TEACHERS, ({ db, query }) => {
      const classroom = query.get('qualification_type')
      return db(questions)
        .page({ fits: (one) => !classroom || one.qualification_type === classroom })
        .list.map((question) => questionRow(db, question))
    })

    api.post(QUESTIONS, { ...AUTHORS, action: '新增题目' }, ({ db, body }) => ({
      id: db(questions).insert(questionIn(db, body)).id,
    }))

    api.put(
      `${QUESTIONS}/:id`,
      { ...AUTHORS, action: '编辑题目' },
      ({ db, params, body, request }) => {
        const before = questionWith(db, params.id)
        refuseOutdated(request, before)
        db(questions).update(before.id, questionIn(db, body))
        refuseStarved(db, before)
      },
    )

    api.delete(`${QUESTIONS}/:id`, { ...AUTHORS, action: '删除题目' }, ({ db, params }) => {
      const question = questionWith(db, params.id)
      const paper = db(papers).find(({ questionIds }) => questionIds.includes(question.id))
      if (paper) throw new Refusal(409, 'IN_USE', `试卷「${paper.title}」正在使用该题目，无法删除`)
      db(questions).remove(question.id)
      refuseStarved(db, question)
    })
  },
}
