import { extOf, type Material, type MaterialKind } from '@/device/upload/material'
import type { SavedCourseItem } from '../../courses/video-course'

/** A material as the editor keeps it. Its place in the list is its order. */
export interface CourseItem extends Omit<SavedCourseItem, 'sort_order'> {
  /** An id that stays the same while the item is moved, renamed and uploaded. */
  uploadId: string
  /** The file's address, on this device until the upload has answered. */
  file_url: string
  uploading?: boolean
  /** How much is uploaded, in percent. */
  progress?: number
  /** The video whose place the item has taken: that comes back unless this one arrives. */
  replaced?: CourseItem
}

const VIDEO_EXTENSIONS = ['mp4', 'mov', 'm4v', 'mkv', 'avi', 'flv', 'wmv', 'webm', 'ts']
export const VIDEO_EXTENSIONS_LABEL = VIDEO_EXTENSIONS.map((one) => `.${one}`).join(' / ')
const MAX_VIDEO_BYTES = 2 * 1024 ** 3
const MAX_ATTACHMENT_BYTES = 50 * 1024 ** 2

const USUAL = {
  video: { extension: 'mp4', type: 'video/mp4' },
  image: { extension: 'jpg', type: 'image/jpeg' },
  file: { extension: 'pdf', type: 'application/pdf' },
}

const randomText = (length: number) =>
  Math.random()
    .toString(36)
    .slice(2, 2 + length)
    .padEnd(length, '0')

export function itemOfPicked(kind: MaterialKind, file: Material): CourseItem {
  const [title = ''] = (file.fileName || fileBaseName(file.uri) || 'file.bin').split('?', 1)
  return {
    kind,
    title,
    uploadId: `up_${Date.now()}_${randomText(6)}`,
    file_key: `tmp_${Date.now()}_${randomText(5)}`,
    file_url: file.uri,
    mime_type: file.mimeType || USUAL[kind].type,
    duration_sec: Math.round(file.seconds ?? 0),
    size_bytes: file.fileSize ?? 0,
    is_paid_only: false,
    uploading: true,
    progress: 0,
  }
}

const extensionOf = ({ kind, title }: CourseItem) => extOf(title) || USUAL[kind].extension

export const uploadName = (item: CourseItem) =>
  `${item.kind}_${Date.now()}_${randomText(4)}.${extensionOf(item)}`

/** Why a picked file is not taken, as a title and a text. */
export function refusalOf(item: CourseItem): [string, string] | undefined {
  const { kind, title, mime_type, size_bytes } = item
  if (kind !== 'file' && !mime_type.startsWith(`${kind}/`)) {
    return ['类型不匹配', `文件 ${title} 不是${kind === 'video' ? '视频' : '图片'}，已跳过`]
  }
  if (kind === 'video' && !VIDEO_EXTENSIONS.includes(extensionOf(item))) {
    const hint = `支持的视频格式：${VIDEO_EXTENSIONS_LABEL}\n建议 mp4/mov，≤2GB，1080p 横屏`
    return ['不支持的文件格式', `「${title}」格式不支持。\n${hint}`]
  }
  if (kind === 'video' && size_bytes > MAX_VIDEO_BYTES) {
    return ['视频过大', `「${title}」超过 2GB，请压缩后再上传`]
  }
  if (kind === 'file' && size_bytes > MAX_ATTACHMENT_BYTES) {
    return ['文件过大', `附件「${title}」超过 50MB，请压缩后再上传`]
  }
  return undefined
}

export function bytesToSize(bytes = 0) {
  if (!(bytes > 0)) return ''
  if (bytes < 1024) return `${bytes}B`
  if (bytes < 1024 ** 2) return `${(bytes / 1024).toFixed(1)}KB`
  if (bytes < 1024 ** 3) return `${(bytes / 1024 ** 2).toFixed(1)}MB`
  return `${(bytes / 1024 ** 3).toFixed(1)}GB`
}

export function mimeFriendly(mimeType: string) {
  const type = mimeType.toLowerCase()
  if (type.includes('pdf')) return 'PDF'
  if (/presentation|powerpoint/.test(type)) return 'PPT'
  return type.includes('word') ? 'DOC' : '附件'
}

export const fileBaseName = (path: string) => path.split('/').filter(Boolean).at(-1) ?? ''
