import { ApiError } from '@/core/api/api'
import { write } from '@/core/api/request'
import { createFormDataFile } from './form-data-file'

export type MediaCaptureFile = {
  uri: string
  fileName: string
  /** The type as the picker gave it. */
  mimeType: string
  /** In bytes. */
  fileSize?: number
}

/** The backend's answer; `key` and `url` are what callers use of it. */
export type UploadedMedia = { key: string; url: string }

type MediaErrorCode = 'FORMAT_UNSUPPORTED' | 'TOO_LARGE' | 'STORAGE_UNCONFIGURED' | 'NETWORK'

/** A failed upload. Its message is written for the user. */
export class MediaUploadError extends Error {
  readonly code: MediaErrorCode

  constructor(code: MediaErrorCode, message: string) {
    super(message)
    this.name = 'MediaUploadError'
    this.code = code
  }
}

const IMAGE_ALLOWED_MIMES = ['image/jpeg', 'image/png']
const VIDEO_ALLOWED_MIMES = ['video/mp4', 'video/webm', 'video/quicktime']
const VIDEO_MAX_SIZE = 200 * 1024 * 1024
const IMAGE_UPLOAD_TIMEOUT = 90_000
const FAILED = '上传失败，请稍后重试'

/** Sends a picked photo or video to the backend, for what the backend itself goes on to use. */
export async function uploadMediaCapture(
  { uri, fileName, mimeType, fileSize }: MediaCaptureFile,
  { timeout = IMAGE_UPLOAD_TIMEOUT }: { timeout?: number } = {},
): Promise<UploadedMedia> {
  const type = baseType(mimeType)
  const isImage = type === 'image/jpg' || IMAGE_ALLOWED_MIMES.includes(type)
  if (type && !isImage && !VIDEO_ALLOWED_MIMES.includes(type)) {
    throw new MediaUploadError('FORMAT_UNSUPPORTED', '只支持 JPG/PNG 图片或 MP4 视频')
  }
  if (!isImage && typeof fileSize === 'number' && fileSize > VIDEO_MAX_SIZE) {
    throw new MediaUploadError('TOO_LARGE', '文件过大（最大 200MB）')
  }
  let answer: UploadedMedia
  try {
    const formData = new FormData()
    formData.append('file', await createFormDataFile(uri, fileName, mimeType))
    answer = await write<UploadedMedia>('/api/v1/upload', { formData, timeout, noRetry: true })
  } catch (error) {
    throw toMediaError(error)
  }
  if (!answer.key && !answer.url) throw new MediaUploadError('NETWORK', FAILED)
  return answer
}

function toMediaError(error: unknown): MediaUploadError {
  if (!(error instanceof ApiError)) {
    return new MediaUploadError('NETWORK', '网络异常，上传超时或连接失败，请重试')
  }
  return knownRefusal(error) ?? new MediaUploadError('NETWORK', FAILED)
}

/** Tells a refusal by its meaning: backends word the same one in several ways. */
function knownRefusal({ status, data, message }: ApiError): MediaUploadError | undefined {
  if (
    status === 503 ||
    data?.code === 'storage_unconfigured' ||
    /存储.*(未配置|未接入)|对象存储实现/s.test(message) ||
    /storage.*config/is.test(message)
  ) {
    return new MediaUploadError('STORAGE_UNCONFIGURED', '存储服务未配置，请联系平台运营方处理')
  }
  if (status === 413 || /太大|过大|too large|limit/i.test(message)) {
    return new MediaUploadError('TOO_LARGE', message || '文件过大')
  }
  if (status === 415 || /不支持|unsupported/i.test(message)) {
    return new MediaUploadError('FORMAT_UNSUPPORTED', message || '文件格式不支持')
  }
  return undefined
}

/** The text for a failure of an upload, or of a request made along with it. */
export function describeMediaError(error: unknown): string {
  if (!(error instanceof Error)) return '上传失败，请重试'
  if (!(error instanceof ApiError)) return error.message
  const refusal = knownRefusal(error)
  if (refusal) return refusal.message
  return error.status >= 500 ? FAILED : error.message || '上传失败，请重试'
}

const EXTENSIONS: Record<string, string> = {
  'image/jpeg': '.jpg',
  'image/jpg': '.jpg',
  'image/png': '.png',
  'image/webp': '.webp',
  'video/mp4': '.mp4',
  'video/webm': '.webm',
  'video/quicktime': '.mov',
}

/** The ending, with its dot, of a file that came without a name. */
export function extensionFromMime(mimeType: string): string {
  const type = baseType(mimeType)
  return EXTENSIONS[type] ?? (type.includes('/') ? `.${type.split('/').at(-1)}` : '.bin')
}

/** The type without the codecs that recorders put behind it: "video/webm;codecs=vp9". */
const baseType = (mimeType: string) => (mimeType.split(';', 1)[0] ?? '').trim().toLowerCase()
