import { parseNumber } from '@/console/kit'
import type { FormErrors } from '@/core/form/use-form'
import { twoDigits } from '@/core/format/format'
import type { IconName } from '@/core/ui/icon/glyphs'
import type { UploadedMedia } from '@/device/upload/media-upload'
import type { QuestionCategory } from '../academy-types'
import type { ResourceBody, ResourceType, StudyResource } from './resource-types'

export const RESOURCE_TYPES: { key: ResourceType; label: string; icon: IconName }[] = [
  { key: 'video', label: '教学视频', icon: 'video' },
  { key: 'article', label: '图文教程', icon: 'image' },
  { key: 'pdf', label: 'PDF 文档', icon: 'file-pdf' },
]

const TRANSCODE_STATUS = { none: '—', pending: '转码中', done: '已转码', failed: '转码失败' }

const entryOf = (type: string) => RESOURCE_TYPES.find(({ key }) => key === type)
export const typeLabel = (type: string) => entryOf(type)?.label ?? '资源'
export const typeIcon = (type: string) => entryOf(type)?.icon ?? 'image'

export function formatDuration(seconds: number | null | undefined) {
  if (!seconds || seconds <= 0) return ''
  const whole = Math.round(seconds)
  return `${Math.floor(whole / 60)}:${twoDigits(whole % 60)}`
}

const nodesOf = (tree: QuestionCategory[]): QuestionCategory[] =>
  tree.flatMap((node) => [node, ...nodesOf(node.children ?? [])])

/** A leaf's name. While the tree is not read, a filed resource must not pass for an unfiled one. */
export function categoryName(tree: QuestionCategory[] | undefined, id: number | null) {
  if (id && !tree) return '…'
  return nodesOf(tree ?? []).find((node) => node.id === id)?.name ?? '未分类'
}

/** The parts of a card's line under its title. */
export function resourceFacts(resource: StudyResource, category: string) {
  const isVideo = resource.type === 'video'
  const duration = formatDuration(resource.duration)
  return [
    category,
    isVideo && duration && `时长 ${duration}`,
    isVideo && (TRANSCODE_STATUS[resource.transcode_status] ?? TRANSCODE_STATUS.none),
    resource.is_published !== true && '已下架',
  ].filter((part): part is string => !!part)
}

/** A file that the resource came with has no key. */
const kept = (url: string): UploadedMedia => ({ key: '', url })
const nameOf = ({ key, url }: UploadedMedia) => key || url

export type ResourceForm = ReturnType<typeof formOfResource>

export const formOfResource = (resource?: StudyResource | null) => ({
  title: resource?.title ?? '',
  type: resource?.type ?? 'video',
  category_id: resource?.category_id ?? null,
  knowledge: (resource?.knowledge_tags ?? []).join(', '),
  cover: resource?.cover_url ? kept(resource.cover_url) : null,
  file: resource?.file_url ? kept(resource.file_url) : null,
  content: resource?.content ?? '',
  images: (resource?.images ?? []).map(kept),
  duration: resource?.duration ? String(resource.duration) : '',
  no_seek: resource?.no_seek ?? false,
  is_published: resource?.is_published !== false,
  version: resource?.version,
})

export function resourceErrors(form: ResourceForm): FormErrors<ResourceForm> {
  if (!form.title.trim()) return { title: '请输入资源标题' }
  if (form.type === 'article') {
    const isEmpty = !form.content.trim() && form.images.length === 0
    return isEmpty ? { content: '图文教程至少需要正文或图片' } : {}
  }
  if (!form.file) return { file: form.type === 'pdf' ? '请上传 PDF 文件' : '请上传视频文件' }
  const isNoTime = form.type === 'video' && !((parseNumber(form.duration) ?? 0) >= 0)
  return isNoTime ? { duration: '请输入有效时长' } : {}
}

export const resourceBody = (form: ResourceForm): ResourceBody => ({
  title: form.title.trim(),
  type: form.type,
  category_id: form.category_id,
  knowledge_tags: form.knowledge
    .split(/[,，]/)
    .map((tag) => tag.trim())
    .filter(Boolean),
  cover_key: form.cover && nameOf(form.cover),
  file_key: form.file && nameOf(form.file),
  content: form.content.trim() || null,
  images: form.images.map(nameOf),
  duration: parseNumber(form.duration),
  no_seek: form.no_seek,
  is_published: form.is_published,
})
