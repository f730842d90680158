import { createBackend } from '@backend/backend'
import { phoneFile } from '@test/phone'
import { ApiError, markAuthHydrated, setAuthToken } from '@/core/api/api'
import {
  describeMediaError,
  extensionFromMime,
  type MediaCaptureFile,
  uploadMediaCapture,
} from './media-upload'

const UPLOAD = '/api/v1/upload'
let backend: ReturnType<typeof createBackend>
let requests: number

beforeEach(() => {
  markAuthHydrated()
  backend = createBackend()
  requests = 0
  globalThis.fetch = (input, init) => {
    requests += 1
    return backend.fetch(new Request(input, init))
  }
  setAuthToken(backend.levers.signIn({ role: 'caregiver', phone: '13800000101' }).token)
})

const send = (file: Partial<MediaCaptureFile> = {}) =>
  uploadMediaCapture({
    uri: phoneFile('card.jpg', 'picture'),
    fileName: 'card.jpg',
    mimeType: 'image/jpeg',
    ...file,
  })
const MB = 1024 * 1024

test.each<Partial<MediaCaptureFile>>([
  { fileSize: 300 * MB },
  { mimeType: 'IMAGE/PNG' },
  { mimeType: 'video/webm;codecs=vp9', fileName: 'face.webm' },
  { mimeType: '' },
])('takes %j', async (file) => {
  const { key, url } = await send(file)
  expect(key).toMatch(/^upload\//)
  expect(await (await fetch(url)).text()).toBe('picture')
})

test.each<[string, Partial<MediaCaptureFile>, string, string]>([
  [
    'a HEIC photo',
    { mimeType: 'image/heic' },
    'FORMAT_UNSUPPORTED',
    '只支持 JPG/PNG 图片或 MP4 视频',
  ],
  [
    'a large video',
    { mimeType: 'video/mp4', fileSize: 300 * MB },
    'TOO_LARGE',
    '文件过大（最大 200MB）',
  ],
])('refuses %s without a request', async (_, file, code, message) => {
  await expect(send(file)).rejects.toMatchObject({ code, message })
  expect(requests).toBe(0)
})

const UNCONFIGURED = '存储服务未配置，请联系平台运营方处理'

test.each<[object, string, string]>([
  [{ status: 503 }, 'STORAGE_UNCONFIGURED', UNCONFIGURED],
  [{ status: 400, body: { code: 'storage_unconfigured' } }, 'STORAGE_UNCONFIGURED', UNCONFIGURED],
  [{ status: 500, body: { error: '存储尚未配置' } }, 'STORAGE_UNCONFIGURED', UNCONFIGURED],
  [{ status: 400, body: { error: '图片过大' } }, 'TOO_LARGE', '图片过大'],
  [{ status: 415, body: { error: '换一张' } }, 'FORMAT_UNSUPPORTED', '换一张'],
  [{ status: 502 }, 'NETWORK', '上传失败，请稍后重试'],
  [{ status: 200, body: '<html>' }, 'NETWORK', '网络异常，上传超时或连接失败，请重试'],
  [{ status: 200, body: {} }, 'NETWORK', '上传失败，请稍后重试'],
  [{ lost: 'request' }, 'NETWORK', '网络异常，上传超时或连接失败，请重试'],
])('an upload answered with %j fails once', async (fault, code, message) => {
  backend.levers.planFault({ path: UPLOAD, ...fault })
  await expect(send()).rejects.toMatchObject({ code, message })
  expect(requests).toBe(1)
})

test.each<[unknown, string]>([
  ['?', '上传失败，请重试'],
  [new Error('没有相机'), '没有相机'],
  [new ApiError(503, null), UNCONFIGURED],
  [new ApiError(413, { error: '文件太大' }), '文件太大'],
  [new ApiError(500, { error: 'panic' }), '上传失败，请稍后重试'],
  [new ApiError(400, { error: '请先实名' }), '请先实名'],
])('%p is told as "%s"', (error, text) => {
  expect(describeMediaError(error)).toBe(text)
})

test('the ending that fits a type', () => {
  const types = ['image/JPG', 'video/quicktime;x', 'audio/mp4', '', 'image/svg+xml']
  expect(types.map(extensionFromMime)).toEqual(['.jpg', '.mov', '.mp4', '.bin', '.svg+xml'])
})
