import { isPositive, type PublishBlocker } from '@/console/kit'
import type { RichBlock } from '@/domain/home/blocks/custom-ad/custom-ad'
import type { VideoCourse } from '../../courses/video-course'
import type { CourseItem } from './course-item'

export interface CoursePreviewData {
  title: string
  subtitle: string
  /** The address of the cover; "" for none. */
  cover: string
  priceMode: VideoCourse['price_mode']
  /** The price as it is typed. */
  price: string
  items: Pick<CourseItem, 'kind' | 'title' | 'file_url' | 'mime_type' | 'size_bytes'>[]
  rich: RichBlock[]
}

export type BlockerKey = 'title' | 'cover' | 'rich' | 'price'

const PLACEHOLDER_SRC_PATTERN = /^(https?:\/\/)?(url|URL|example\.com.*)$/
const PLACEHOLDER_MARKUP_PATTERN = /!\[[^\]]*\]\((URL|url)\)/

function hasContent({ kind, text, src, items }: RichBlock) {
  if (kind === 'image') return Boolean(src)
  if (kind === 'ul' || kind === 'ol') return Boolean(items?.length)
  return ['p', 'h2', 'h3', 'quote'].includes(kind) && Boolean(text?.trim())
}

/** What forbids publishing. `failed` are the addresses of the pictures that did not load. */
export function buildBlockers(data: CoursePreviewData, failed: string[]) {
  const blockers: PublishBlocker<BlockerKey>[] = []
  const add = (key: BlockerKey, label: string) => blockers.push({ key, label })
  if (!data.title.trim()) add('title', '① 标题未填写')
  if (!data.cover) add('cover', '② 封面头图未上传')
  else if (failed.includes(data.cover)) add('cover', '⑤ 封面头图地址加载失败')
  if (!data.rich.some(hasContent)) add('rich', '④ 正文/课程简介为空')
  for (const [at, { kind, src = '', text = '' }] of data.rich.entries()) {
    const isPicture = kind === 'image'
    if (isPicture && failed.includes(src)) add('rich', `⑤ 正文第 ${at + 1} 张图片加载失败`)
    if (isPicture && (PLACEHOLDER_SRC_PATTERN.test(src) || PLACEHOLDER_MARKUP_PATTERN.test(src))) {
      add('rich', `⑥ 正文第 ${at + 1} 张图片仍是占位示例（未替换为真实地址）`)
    }
    if (PLACEHOLDER_MARKUP_PATTERN.test(text)) add('rich', '⑥ 正文中残留未替换的占位示例文字')
  }
  if (data.priceMode === 'once' && !isPositive(data.price)) {
    add('price', '⑦ 收费模式为「单次购买」，但金额未填写或为 0')
  }
  return blockers
}

export function buildWarnings({ subtitle, items }: CoursePreviewData) {
  const lacks = (kind: string) => !items.some((item) => item.kind === kind)
  return [
    !subtitle.trim() && '副标题为空（可选）',
    lacks('video') && '未添加主视频（图文/课件课程可不配视频）',
    lacks('image') && '未添加海报/课件图片',
    lacks('file') && '未添加 PPT/PDF 附件',
    items.length === 0 && '素材完整顺序为空',
  ].filter((text) => typeof text === 'string')
}

export function fmtSize(bytes: number) {
  if (!(bytes > 0)) return ''
  if (bytes < 1024) return `${bytes} B`
  if (bytes < 1024 ** 2) return `${(bytes / 1024).toFixed(0)} KB`
  return `${(bytes / 1024 ** 2).toFixed(1)} MB`
}
