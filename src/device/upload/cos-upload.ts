import { BASE, failureText, getApiToken } from '@/core/api/api'
import { read, write } from '@/core/api/request'
import { readAuthByRole, readMetaRole } from '@/core/logins/saved-logins'
import { getDeviceId } from '../device-id'
import { LARGE_TAKE } from '../recorder/take'
import { CosError } from './cos-error'
import type { CosCredentials } from './cos-signature'
import { transfer } from './transfer'

export { CosError, describeCosError } from './cos-error'
export { cancelUpload } from './transfer'

const MB = 1024 * 1024

/** The largest file of each upload kind, in bytes. */
const COS_MAX_SIZE = {
  avatar: 10 * MB,
  service_photo: 10 * MB,
  recording: LARGE_TAKE,
  video: 200 * MB,
  article_cover: 10 * MB,
  course_cover: 10 * MB,
  medical_record: 200 * MB,
} as const

export type UploadKind = keyof typeof COS_MAX_SIZE

export type PickedFile = {
  uri: string
  /** In bytes, when the picker knows it. */
  size?: number
  name?: string
  mimeType?: string
}

export type UploadResult = {
  /** The file's name in the storage. */
  key: string
  /** The id of the file; 0 when it was relayed but could not be registered. */
  fileId: number
  /** A signed address, or "" when none could be had. */
  url: string
  /** Whether the file went through the backend. */
  viaRelay?: boolean
}

/**
 * Where objects are written. The setting is the bucket's host name, or a whole address for a storage
 * that stands below a path, as the backend's own does.
 */
const STORAGE = (process.env.EXPO_PUBLIC_COS_HOST || `${BASE}/api/v1/storage`)
  .replace(/\/+$/, '')
  .replace(/^(?!https?:\/\/)/, 'https://')

const COS_HOST = STORAGE.replace(/^https?:\/\/([^/]+).*$/, '$1')

const NO_CONNECTION = '网络连接失败，请检查网络后重试'

type Upload = {
  file: PickedFile
  kind: UploadKind
  orderId?: number
  /** Set for the recording of a whole service. Nobody waits for its upload. */
  isServiceRecording?: boolean
  id: string
  report: (percent: number) => void
}

/**
 * Carries a local file into the object storage, or through the backend when the storage cannot be
 * reached. `onProgress` gets whole percents and the id that `cancelUpload` takes. With an `orderId`
 * the file becomes part of that order.
 */
export async function uploadFile(
  file: PickedFile,
  kind: UploadKind,
  onProgress?: (percent: number, uploadId: string) => void,
  orderId?: number,
): Promise<UploadResult> {
  const id = `${kind}-${Date.now()}-${Math.random().toString(36).slice(2, 8)}`
  return store({ file, kind, orderId, id, report: (percent) => onProgress?.(percent, id) })
}

async function store(upload: Upload): Promise<UploadResult> {
  const { file, kind } = upload
  const extension = extractExt(file)
  const key = generateFileName(kind, await resolveUserId()).replace(/\.bin$/, `.${extension}`)
  if (!validateFileSize(file, kind)) {
    const limit = Math.round(COS_MAX_SIZE[kind] / MB)
    throw new CosError('TOO_LARGE', `文件超出大小限制（最大 ${limit}MB）`)
  }

  const credentials = await fetchSts()
  try {
    await putObject(upload, key, credentials)
  } catch (error) {
    if (!(error instanceof CosError)) throw error
    if (error.code === 'NETWORK') return uploadViaRelay(upload, extension, error.message)
    if (error.code !== 'STS_EXPIRED') throw error
    await putObject(upload, key, await fetchSts())
  }
  return registerAndSign(upload, key)
}

/**
 * Uploads the recording of a service. Hours of it are evidence, also when they are more than the
 * storage takes in one piece.
 */
export function uploadServiceRecording(file: PickedFile, orderId: number): Promise<UploadResult> {
  const upload: Upload = {
    file,
    kind: 'recording',
    orderId,
    isServiceRecording: true,
    id: file.uri,
    report: () => {},
  }
  if ((file.size ?? 0) <= LARGE_TAKE) return store(upload)
  return uploadViaRelay(upload, extractExt(file), '文件超出大小限制')
}

/**
 * Asks for a fresh address of a stored file; with `download` browsers save it instead of showing
 * it.
 */
export async function getSignedUrl(key: string, download = false): Promise<string> {
  const answer = await read<{ url?: string }>('/api/v1/cos/sign', {
    query: { key, dl: download ? 1 : undefined },
    timeout: 8000,
  })
  if (!answer.url) throw new CosError('PERMISSION_DENIED', '签名 URL 获取失败')
  return answer.url
}

/** Checks the size of a file. One of unknown size passes: the storage has the last word. */
function validateFileSize({ size }: PickedFile, kind: UploadKind): boolean {
  return typeof size !== 'number' || (size > 0 && size <= COS_MAX_SIZE[kind])
}

function generateFileName(kind: string, owner: string): string {
  if (!Object.hasOwn(COS_MAX_SIZE, kind)) {
    throw new CosError('PERMISSION_DENIED', `非法文件类型: ${kind}`)
  }
  return `${kind}/${owner}/${Date.now()}.bin`
}

function extractExt({ name, uri }: PickedFile): string {
  const [path = ''] = (name || uri).split('?', 1)
  return /\.([a-z0-9]{1,8})$/.exec(path)?.[1] ?? 'bin'
}

/** The user of the phone app, or the device where there is none. */
async function resolveUserId(): Promise<string> {
  const role = await readMetaRole()
  const profile = role && role !== 'admin' ? (await readAuthByRole(role))?.profile : null
  const id = profile?.id || profile?.userId || profile?.user_id
  return id ? String(id) : (await getDeviceId()).slice(0, 12)
}

/** Asks for the right to write. It is asked for anew at each attempt, and never kept. */
async function fetchSts(): Promise<CosCredentials> {
  const answer = await write<{ credentials?: Partial<CosCredentials> }>('/api/v1/cos/sts', {
    body: {},
    timeout: 10_000,
  })
  const { tmpSecretId, tmpSecretKey, sessionToken } = answer.credentials ?? {}
  if (!tmpSecretId || !tmpSecretKey || !sessionToken) {
    throw new CosError('STS_EXPIRED', '临时密钥签发失败')
  }
  return { tmpSecretId, tmpSecretKey, sessionToken }
}

async function putObject(upload: Upload, key: string, credentials: CosCredentials) {
  const { status, text } = await putFile(upload, key, credentials).catch((error: unknown) => {
    // What keeps the request from being built (a script that did not load) may spare the relay.
    throw error instanceof CosError ? error : new CosError('NETWORK', NO_CONNECTION)
  })
  if (status >= 200 && status < 300) return
  if (status === 401 || (status === 403 && /token|expire/i.test(text))) {
    throw new CosError('STS_EXPIRED', '临时密钥已过期')
  }
  if (status === 403) {
    throw new CosError('PERMISSION_DENIED', '存储桶权限拒绝（私有桶需签名访问）')
  }
  if (status === 413) throw new CosError('TOO_LARGE', '文件超出大小限制')
  throw new CosError('NETWORK', `上传失败(HTTP ${status})`)
}

async function putFile(
  { file, id, report, isServiceRecording }: Upload,
  key: string,
  credentials: CosCredentials,
) {
  // The cryptography is loaded here, for those alone who upload.
  const { buildAuthorization } = await import('./cos-signature')
  const type = file.mimeType || 'application/octet-stream'
  return transfer({
    uploadId: id,
    method: 'PUT',
    url: `${STORAGE}/${key.split('/').map(encodeURIComponent).join('/')}`,
    headers: {
      Authorization: buildAuthorization(credentials, COS_HOST, key),
      'x-cos-security-token': credentials.sessionToken,
      'Content-Type': type,
    },
    file: { uri: file.uri, name: file.name || 'upload', type },
    onProgress: report,
    unattended: isServiceRecording,
    lostText: NO_CONNECTION,
  })
}

async function registerAndSign(upload: Upload, key: string): Promise<UploadResult> {
  const fileId = await register(upload, key).catch(notRegistered)
  return { key, fileId, url: await getSignedUrl(key).catch(() => '') }
}

function notRegistered(error: unknown): never {
  throw new CosError('NETWORK', `文件已上传但登记失败：${failureText(error)}`)
}

async function register(upload: Upload, key: string): Promise<number> {
  const { kind, file, orderId, isServiceRecording } = upload
  const answer = await write<{ fileId: number }>('/api/v1/files', {
    needs: 'fileId',
    body: { key, fileType: kind, sizeBytes: file.size ?? 0, orderId, isServiceRecording },
    timeout: 8000,
  })
  return answer.fileId
}

async function uploadViaRelay(upload: Upload, extension: string, directFailure: string) {
  upload.report(0)
  const { key, url } = await postFile(upload, extension).catch((error: unknown) => {
    const failure =
      error instanceof CosError
        ? error.message
        : `备用通道请求构造失败：${failureText(error, String(error))}`
    throw new CosError(
      'NETWORK',
      `网络异常，请检查网络后重试（直传通道：${directFailure}；备用通道：${failure}）`,
    )
  })
  // A file of an order must be registered: nothing else brings it to its order.
  const fileId = await register(upload, key).catch(upload.orderId ? notRegistered : () => 0)
  return { key, fileId, url: url || (await getSignedUrl(key).catch(() => '')), viaRelay: true }
}

async function postFile({ file, id, report, isServiceRecording }: Upload, extension: string) {
  const type = file.mimeType || 'application/octet-stream'
  const token = await getApiToken()
  const { status, text } = await transfer({
    uploadId: id,
    method: 'POST',
    url: `${BASE}/api/v1/upload`,
    headers: token ? { Authorization: `Bearer ${token}` } : {},
    file: { uri: file.uri, name: file.name || `upload.${extension}`, type },
    field: 'file',
    onProgress: report,
    unattended: isServiceRecording,
    lostText: '网络异常，请检查网络后重试（备用通道连接失败）',
  })
  if (status < 200 || status >= 300) {
    throw new CosError('NETWORK', `备用通道上传失败(HTTP ${status})`)
  }
  const { key, url } = parseRelayAnswer(text)
  if (!key) {
    throw new CosError('NETWORK', `备用通道返回缺少 key：${text.slice(0, 120) || '(空)'}`)
  }
  return { key: String(key), url: url ? String(url) : '' }
}

function parseRelayAnswer(text: string): { key?: unknown; url?: unknown } {
  try {
    return JSON.parse(text || '{}') ?? {}
  } catch (error) {
    throw new CosError('NETWORK', `备用通道响应解析失败：${failureText(error)}`)
  }
}
