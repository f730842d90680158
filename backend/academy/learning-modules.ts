import type { LearningModule } from '@/academy/console/modules/module-requests'
import { AUTHORS, TEACHERS } from '@/console/shell/rights'
import { ownOr404, Refusal } from '../core/answer'
import { type Fields, limitedText, textField } from '../core/body'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { collection, type Db } from '../core/store'
import { refuseOutdated, versionOf } from '../core/versions'

const modules = collection<LearningModule>('learning_modules')

const MODULES = '/api/v1/admin/learning-modules'

const moduleAt = (db: Db, id: unknown) => ownOr404(db(modules).get(Number(id)), () => true)

function moduleOf(body: Fields): Omit<LearningModule, 'id'> {
  if (!limitedText(body.title, 100, '标题'))
    throw new Refusal(400, 'BAD_TITLE', '请输入学习资料标题')
  const duration_min = Number(body.duration_min)
  if (!(duration_min > 0)) throw new Refusal(400, 'BAD_DURATION', '学习时长必须大于 0')
  return {
    title: textField(body, 'title'),
    qualification_type: textField(body, 'qualification_type'),
    classroom: textField(body, 'classroom'),
    type: textField(body, 'type'),
    duration_min,
    content: typeof body.content === 'string' ? body.content : '',
    attachments: body.attachments,
    is_required: body.is_required !== false,
  }
}

export const learningModules: Area = {
  name: 'academy-modules',
  routes(api) {
    api.get(MODULES, TEACHERS, ({ db, query }): { list: LearningModule[] } => {
      const qualification_type = query.get('qualification_type')
      const { list } = db(modules).page({ where: qualification_type ? { qualification_type } : {} })
      return {
        list: list.map((one) => ({
          version: versionOf(one),
          ...pick(one, [
            'id',
            'title',
            'qualification_type',
            'classroom',
            'type',
            'duration_min',
            'content',
            'attachments',
            'is_required',
          ]),
        })),
      }
    })

    api.post(MODULES, { ...AUTHORS, action: '新增学习资料' }, ({ db, body }) => ({
      id: db(modules).insert(moduleOf(body)).id,
    }))

    api.put(
      `${MODULES}/:id`,
      { ...AUTHORS, action: '编辑学习资料' },
      ({ db, params, body, request }) => {
        const module = moduleAt(db, params.id)
        refuseOutdated(request, module)
        db(modules).update(module.id, moduleOf(body))
      },
    )

    api.delete(`${MODULES}/:id`, { ...AUTHORS, action: '删除学习资料' }, ({ db, params }) => {
      db(modules).remove(moduleAt(db, params.id).id)
    })
  },
  settings(db) {
    db(modules).insert({
      title: '上门服务礼仪与沟通',
      qualification_type: 'nursing_aide',
      classroom: '养老护理员教室',
      type: 'article',
      duration_min: 10,
      content: '进门先问候、出示工牌、穿鞋套。每项操作前向老人说明，征得同意后再开始。',
      is_required: true,
    })
    db(modules).insert({
      title: '居家换药的无菌操作',
      qualification_type: 'nurse',
      classroom: '护士执业教室',
      type: 'document',
      duration_min: 20,
      content: '手卫生、无菌区的建立与医疗废物的带回处置。',
      is_required: false,
    })
  },
}
