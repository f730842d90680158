import type { StudyResource } from '@/academy/console/resources/resource-types'
import { AUTHORS, TEACHERS } from '@/console/shell/rights'
import { badField, ownOr404, Refusal } from '../core/answer'
import type { Caller } from '../core/auth'
import { choiceField, type Fields, limitedText, requiredText } from '../core/body'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { ANY, type Db } from '../core/store'
import { refuseOutdated, versionOf } from '../core/versions'
import { consoleUpload, fileAddress, storedFiles } from '../files/stored-files'
import { leafId } from './categories'
import { filesOf } from './chapter-files'
import { type ResourceRecord, studyChapters, studyCourses, studyResources } from './course-records'
import { textsIn } from './questions'

const PATH = '/api/v1/admin/resource-library'
const TYPES = ['video', 'article', 'pdf'] as const
const TRANSCODING_MS = 4000

type Asked = { request: Request; now: number }
type Writing = { db: Db; caller: Caller; now: number; body: Fields }

/** What a record keeps of a key or an address. Files that come with the platform are `held` as paths. */
export function keyIn({ db, caller }: Writing, sent: unknown, held: (string | null)[]) {
  const text = String(sent)
  const path = URL.canParse(text) ? new URL(text).pathname : text
  return held.includes(path) ? path : consoleUpload(db, caller, text).key
}

export const addressOf = (asked: Asked, file: string | null) => file && fileAddress(asked, file)

function transcodeStatus({ type, transcode }: ResourceRecord, now: number) {
  if (type !== 'video' || !transcode) return 'none'
  if (now < transcode.until) return 'pending'
  return transcode.seconds === undefined ? 'failed' : 'done'
}

function resourceRow(asked: Asked, resource: ResourceRecord): StudyResource {
  const transcode_status = transcodeStatus(resource, asked.now)
  const isDone = transcode_status === 'done'
  const file_url = addressOf(asked, resource.file)
  return {
    ...pick(resource, [
      'id',
      'title',
      'type',
      'category_id',
      'knowledge_tags',
      'content',
      'no_seek',
      'is_published',
    ]),
    version: versionOf(resource),
    cover_url: addressOf(asked, resource.cover),
    images: resource.images.map((image) => fileAddress(asked, image)),
    file_url,
    transcode_status,
    transcoded_url: isDone ? file_url : null,
    duration: (isDone && Math.round(resource.transcode?.seconds ?? 0)) || resource.duration,
  }
}

function resourceIn(call: Writing, before?: ResourceRecord): Omit<ResourceRecord, 'id'> {
  const { db, body, now } = call
  const title = requiredText(body.title, 100, '资源标题', '请输入资源标题')
  const type = choiceField(body.type, TYPES, '资源类型不正确')
  const keyOf = (sent: unknown) => keyIn(call, sent, before ? filesOf(before) : [])
  const file = body.file_key ? keyOf(body.file_key) : null
  const content = limitedText(body.content, 50_000, '正文内容') || null
  const images = textsIn(body.images).map(keyOf)
  const upload = db(storedFiles).find({ key: file ?? '' })
  const isPdf = upload ? upload.type === 'application/pdf' : file?.endsWith('.pdf')
  if (type === 'video' && !file) throw badField('请上传视频文件')
  if (type === 'pdf' && !isPdf) throw badField('请上传 PDF 文件')
  if (type === 'article' && !content && images.length === 0) {
    throw badField('图文教程至少需要正文或图片')
  }
  const begun =
    type === 'video' ? { until: now + TRANSCODING_MS, seconds: upload?.seconds } : undefined
  return {
    title,
    type,
    file,
    content,
    images,
    category_id: leafId(db, body.category_id),
    knowledge_tags: [...new Set(textsIn(body.knowledge_tags))],
    cover: body.cover_key ? keyOf(body.cover_key) : null,
    duration: typeof body.duration === 'number' && body.duration > 0 ? body.duration : null,
    no_seek: body.no_seek === true,
    is_published: body.is_published !== false,
    transcode: (file === before?.file && before.transcode) || begun,
  }
}

function refuseUsed(db: Db, resource_id: number, what: string) {
  const course = db(studyCourses).get(db(studyChapters).find({ resource_id })?.course_id ?? 0)
  if (course) throw new Refusal(409, 'IN_USE', `课程「${course.title}」正在使用该资源，无法${what}`)
}

const resourceWith = (db: Db, id: unknown) =>
  ownOr404(db(studyResources).get(Number(id)), () => true)

export const resourceLibrary: Area = {
  name: 'academy-resources',
  routes(api) {
    api.get(PATH, TEACHERS, (call) => {
      const { db, query } = call
      const keyword = (query.get('keyword') ?? '').trim().toLowerCase()
      const type = query.get('type')
      const { list } = db(studyResources).page({
        where: { category_id: Number(query.get('category_id')) || ANY },
        fits: (one) => (!type || one.type === type) && one.title.toLowerCase().includes(keyword),
      })
      return { list: list.map((resource) => resourceRow(call, resource)) }
    })

    api.post(PATH, { ...AUTHORS, action: '新增学习资源' }, (call) => ({
      id: call.db(studyResources).insert(resourceIn(call)).id,
    }))

    api.put(`${PATH}/:id`, { ...AUTHORS, action: '编辑学习资源' }, (call) => {
      const { db } = call
      const before = resourceWith(db, call.params.id)
      refuseOutdated(call.request, before)
      const { type } = db(studyResources).update(before.id, resourceIn(call, before))
      if (type !== before.type) refuseUsed(db, before.id, '更改类型')
    })

    api.delete(`${PATH}/:id`, { ...AUTHORS, action: '删除学习资源' }, ({ db, params }) => {
      const { id } = resourceWith(db, params.id)
      refuseUsed(db, id, '删除')
      db(studyResources).remove(id)
    })
  },
}
