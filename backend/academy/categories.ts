import type { QuestionCategory } from '@/academy/console/academy-types'
import { AUTHORS, TEACHERS } from '@/console/shell/rights'
import { ownOr404, Refusal } from '../core/answer'
import { type Fields, requiredText } from '../core/body'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { materialUseOfCategory } from './course-records'
import { papers, questionCategories, questions } from './records'

const PATH = '/api/v1/admin/question-categories'

export const categoryNameOf = (db: Db, id: number | null | undefined) =>
  db(questionCategories).get(id ?? 0)?.name

const hasChildren = (db: Db, id: number) => db(questionCategories).count({ parent_id: id }) > 0

/** The leaf that a request names, or null for none. */
export function leafId(db: Db, sent: unknown) {
  if (sent === null || sent === undefined || sent === '') return null
  const category = db(questionCategories).get(Number(sent))
  if (!category) throw new Refusal(400, 'BAD_CATEGORY', '所选分类不存在，请重新选择')
  if (hasChildren(db, category.id)) throw new Refusal(400, 'BAD_CATEGORY', '请选择叶子分类')
  return category.id
}

/** What hangs on a leaf or draws from it, if anything. */
function userOf(db: Db, id: number) {
  if (db(questions).find({ category_id: id })) return '题目'
  if (db(papers).find((one) => one.category_id === id || one.draw?.category_id === id))
    return '试卷'
  return materialUseOfCategory(db, id)
}

function nameIn(db: Db, body: Fields, parent_id: number | null, ownId?: number) {
  const name = requiredText(body.name, 30, '分类名称', '请先输入分类名称')
  if (
    db(questionCategories).find(
      (one) => one.parent_id === parent_id && one.name === name && one.id !== ownId,
    )
  ) {
    throw new Refusal(409, 'NAME_TAKEN', '同级已有同名分类')
  }
  return name
}

const categoryWith = (db: Db, id: unknown) =>
  ownOr404(db(questionCategories).get(Number(id)), () => true)

export const academyCategories: Area = {
  name: 'academy-categories',
  routes(api) {
    api.get(PATH, TEACHERS, ({ db }) => {
      const all = db(questionCategories).list()
      const under = (parent: number | null): QuestionCategory[] =>
        all
          .filter(({ parent_id }) => parent_id === parent)
          .map(({ id, name }) => ({ id, name, children: under(id) }))
      return under(null)
    })

    api.post(PATH, { ...AUTHORS, action: '新增题库分类' }, ({ db, body }) => {
      const parent_id = body.parent_id ? categoryWith(db, body.parent_id).id : null
      const user = parent_id && userOf(db, parent_id)
      if (user) throw new Refusal(409, 'IN_USE', `该分类已有关联${user}，不能再添加子分类`)
      return {
        id: db(questionCategories).insert({ name: nameIn(db, body, parent_id), parent_id }).id,
      }
    })

    api.put(`${PATH}/:id`, { ...AUTHORS, action: '重命名题库分类' }, ({ db, params, body }) => {
      const { id, parent_id } = categoryWith(db, params.id)
      db(questionCategories).update(id, { name: nameIn(db, body, parent_id, id) })
    })

    api.delete(`${PATH}/:id`, { ...AUTHORS, action: '删除题库分类' }, ({ db, params }) => {
      const { id } = categoryWith(db, params.id)
      const user = hasChildren(db, id) ? '子分类' : userOf(db, id)
      if (user) throw new Refusal(409, 'IN_USE', `该分类下仍有${user}，无法删除`)
      db(questionCategories).remove(id)
    })
  },
}
