import { Refusal } from '../core/answer'
import type { Db } from '../core/store'
import { storedFiles } from './stored-files'

const REFUSALS = {
  image: ['INVALID_IMAGE_KEY', '图片标识无效，请重新上传'],
  video: ['INVALID_VIDEO_KEY', '视频标识无效，请重新录制'],
  any: ['INVALID_FILE_KEY', '文件标识无效，请重新上传'],
} as const

/**
 * The file that a proof names. It counts only when this account has uploaded it: to be allowed to
 * see it is not enough.
 */
export function uploadedFile(db: Db, ownerId: number, key: unknown, kind: keyof typeof REFUSALS) {
  const file = typeof key === 'string' ? db(storedFiles).find({ key, ownerId }) : undefined
  if (file && (kind === 'any' || file.type.startsWith(`${kind}/`))) return file
  const [code, message] = REFUSALS[kind]
  throw new Refusal(400, code, message)
}
