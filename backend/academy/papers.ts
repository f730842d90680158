import type { ExamPaper } from '@/academy/console/academy-types'
import { AUTHORS, TEACHERS } from '@/console/shell/rights'
import { badField, ownOr404, Refusal } from '../core/answer'
import { type Fields, limitedText, numberField, requiredText } from '../core/body'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { refuseOutdated, versionOf } from '../core/versions'
import { categoryNameOf, leafId } from './categories'
import { studyCourses } from './course-records'
import { questionsOf, refuseTooLarge } from './drawing'
import { difficultyIn, questionRow } from './questions'
import { type PaperRecord, papers, questions, studyTasks } from './records'

const PATH = '/api/v1/admin/papers'

const wholeIn = (sent: unknown, least: number, most: number, label: string) =>
  numberField(sent, { least, most, whole: true }, `${label}须为 ${least} 到 ${most} 的整数`)

function drawIn(db: Db, body: Fields) {
  const category_id = leafId(db, body.random_category_id)
  if (!category_id) throw badField('请选择随机抽题的来源分类')
  const count = wholeIn(body.random_count, 1, 200, '抽题数量')
  const draw = { category_id, count, difficulty: difficultyIn(body.random_difficulty) }
  refuseTooLarge(db, draw)
  return draw
}

function questionIdsIn(db: Db, sent: unknown) {
  const entries = (Array.isArray(sent) ? [...sent] : []) as (Fields | null)[]
  const ids = entries
    .sort((a, b) => Number(a?.sort_order) - Number(b?.sort_order))
    .map((entry) => Number(entry?.question_id))
  if (ids.length === 0) throw badField('固定组卷请至少选择一道题目')
  if (!ids.every((id) => db(questions).get(id))) throw badField('部分题目已被删除，请重新挑题')
  return [...new Set(ids)]
}

function paperIn(db: Db, body: Fields): Omit<PaperRecord, 'id'> {
  const title = requiredText(body.title, 60, '试卷标题', '请输入试卷标题')
  const isRandom = body.mode === 'random'
  return {
    title,
    description: limitedText(body.description, 1000, '试卷说明'),
    category_id: leafId(db, body.category_id),
    pass_score: wholeIn(body.pass_score, 1, 100, '及格分数'),
    time_limit_min: wholeIn(body.time_limit_min, 1, 600, '考试时长'),
    retry_times: wholeIn(body.retry_times, 0, 99, '允许补考次数'),
    shuffle_questions: body.shuffle_questions !== false,
    shuffle_options: body.shuffle_options !== false,
    is_active: body.is_active !== false,
    questionIds: isRandom ? [] : questionIdsIn(db, body.questions),
    draw: isRandom ? drawIn(db, body) : undefined,
  }
}

const modeOf = ({ draw }: PaperRecord) => (draw ? 'random' : 'fixed')

const paperRow = (db: Db, paper: PaperRecord): ExamPaper => ({
  ...pick(paper, [
    'id',
    'title',
    'description',
    'category_id',
    'pass_score',
    'time_limit_min',
    'retry_times',
    'shuffle_questions',
    'shuffle_options',
    'is_active',
  ]),
  version: versionOf(paper),
  mode: modeOf(paper),
  category_name: categoryNameOf(db, paper.category_id),
  question_count: paper.questionIds.length,
  random_category_id: paper.draw?.category_id,
  random_category_name: categoryNameOf(db, paper.draw?.category_id),
  random_count: paper.draw?.count,
  random_difficulty: paper.draw?.difficulty,
})

const withQuestions = (db: Db, paper: PaperRecord) => ({
  ...paperRow(db, paper),
  questions: questionsOf(db, paper).map((question) => questionRow(db, question)),
})

const paperWith = (db: Db, id: unknown) => ownOr404(db(papers).get(Number(id)), () => true)

export const examPapers: Area = {
  name: 'academy-papers',
  routes(api) {
    api.get(PATH, TEACHERS, ({ db, query }) => {
      const keyword = (query.get('keyword') ?? '').trim().toLowerCase()
      const mode = query.get('mode')
      const { list } = db(papers).page({
        fits: (paper) =>
          paper.title.toLowerCase().includes(keyword) && (!mode || mode === modeOf(paper)),
      })
      return { list: list.map((paper) => paperRow(db, paper)) }
    })

    api.get(`${PATH}/:id`, TEACHERS, ({ db, params }) => {
      const paper = paperWith(db, params.id)
      return paper.draw ? { ...paperRow(db, paper), questions: [] } : withQuestions(db, paper)
    })

    api.get(`${PATH}/:id/preview`, TEACHERS, ({ db, params }) =>
      withQuestions(db, paperWith(db, params.id)),
    )

    api.post(PATH, { ...AUTHORS, action: '新增试卷' }, ({ db, body }) => ({
      id: db(papers).insert(paperIn(db, body)).id,
    }))

    api.put(`${PATH}/:id`, { ...AUTHORS, action: '编辑试卷' }, ({ db, params, body, request }) => {
      const paper = paperWith(db, params.id)
      refuseOutdated(request, paper)
      db(papers).update(paper.id, paperIn(db, body))
    })

    api.delete(`${PATH}/:id`, { ...AUTHORS, action: '删除试卷' }, ({ db, params }) => {
      const { id } = paperWith(db, params.id)
      const course = db(studyCourses).find({ paper_id: id })
      const task = db(studyTasks).find({ paper_id: id })
      const user = course ? `课程「${course.title}」` : task && `任务「${task.title}」`
      if (user) throw new Refusal(409, 'IN_USE', `${user}正在使用该试卷，无法删除`)
      db(papers).remove(id)
    })
  },
}
