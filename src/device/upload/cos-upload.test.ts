import { createBackend } from '@backend/backend'
import { cosSignature as signAtBackend } from '@backend/files/credentials'
import { phoneFile } from '@test/phone'
import { ApiError, markAuthHydrated } from '@/core/api/api'
import { clearAuth, writeAuth } from '@/core/logins/saved-logins'
import { getDeviceId } from '../device-id'
import { cosSignature } from './cos-signature'
import {
  CosError,
  cancelUpload,
  describeCosError,
  getSignedUrl,
  type PickedFile,
  type UploadKind,
  uploadFile,
  uploadServiceRecording,
} from './cos-upload'

const STORAGE = '/api/v1/storage/*'
const RELAY = '/api/v1/upload'

let backend: ReturnType<typeof createBackend>
let asked: string[]
let userId: unknown

beforeEach(async () => {
  markAuthHydrated()
  backend = createBackend()
  asked = []
  globalThis.fetch = (input, init) => {
    const request = new Request(input, init)
    asked.push(new URL(request.url).pathname.replace(/(storage).*/, '$1').replace('/api/v1/', ''))
    return backend.fetch(request)
  }
  const login = backend.levers.signIn({ role: 'family', phone: '13800000001' })
  userId = login.profile.id
  await writeAuth('family', login)
})

const photo = (more: Partial<PickedFile> = {}): PickedFile => ({
  uri: phoneFile('photo.jpg', 'picture'),
  name: 'photo.jpg',
  size: 7,
  mimeType: 'image/jpeg',
  ...more,
})
const failureOf = (upload: Promise<unknown>) =>
  upload.then(
    () => 'uploaded',
    (error: unknown) => error,
  )

test('a photo goes into the storage, is registered, and shows at its address', async () => {
  const steps: [percent: number, id: string][] = []
  const result = await uploadFile(photo(), 'service_photo', (...step) => steps.push(step))

  expect(asked).toEqual(['cos/sts', 'storage', 'files', 'cos/sign'])
  expect(result.key).toMatch(new RegExp(`^service_photo/${userId}/\\d{13}\\.jpg$`))
  expect(result.viaRelay).toBeFalsy()
  expect(backend.levers.records('stored_files')).toMatchObject([
    { id: result.fileId, key: result.key, kind: 'service_photo', type: 'image/jpeg', size: 7 },
  ])
  expect(await (await fetch(result.url)).text()).toBe('picture')
  const [first] = steps
  expect(first?.[1]).toMatch(/^service_photo-\d{13}-[a-z0-9]{1,6}$/)
  expect(steps).toEqual([
    [50, first?.[1]],
    [100, first?.[1]],
  ])
  const download = await fetch(await getSignedUrl(result.key, true))
  expect(download.headers.get('content-disposition')).toBe('attachment')
})

test('a file is its user’s also by a login that was saved under another name for the id', async () => {
  const { token } = backend.levers.signIn({ role: 'family', phone: '13800000001' })
  await writeAuth('family', { token, role: 'family', profile: { userId: 7 } })
  expect((await uploadFile(photo(), 'service_photo')).key).toMatch(/^service_photo\/7\//)
})

test('the key carries a lower-case ending, and the device where no phone app is logged in', async () => {
  const keyOf = async (file: Partial<PickedFile>) =>
    (await uploadFile(photo(file), 'medical_record')).key
  expect(await keyOf({ name: 'SCAN.PDF' })).toMatch(/\d\.bin$/)
  expect(await keyOf({ name: 'scan' })).toMatch(/\d\.bin$/)
  const voice = phoneFile('voice.m4a', 'voice')
  expect(await keyOf({ name: undefined, uri: `${voice}?v=2.0` })).toMatch(/\d\.m4a$/)

  await clearAuth()
  await writeAuth('admin', backend.levers.signIn({ role: 'admin', phone: adminPhone() }))
  expect((await keyOf({})).split('/')[1]).toBe((await getDeviceId()).slice(0, 12))
})

const adminPhone = () =>
  (backend.levers.records('accounts') as { role?: string; phone?: string; id: number }[]).find(
    ({ role }) => role === 'admin',
  )?.phone ?? ''

test.each<[string, Partial<PickedFile>, string, string]>([
  ['an empty file', { size: 0 }, 'avatar', '文件超出大小限制（最大 10MB）'],
  ['a large recording', { size: 31_457_281 }, 'recording', '文件超出大小限制（最大 30MB）'],
  ['another kind', {}, 'toString', '存储权限不足：非法文件类型: toString'],
])('%s is refused before anything is sent', async (_, file, kind, text) => {
  const error = await failureOf(uploadFile(photo(file), kind as UploadKind))
  expect(describeCosError(error)).toBe(text)
  expect(asked).toEqual([])
})

const EXPIRED = { status: 403, body: '<Message>Request has Expired</Message>' }

test.each<[string, object[], string, string[]]>([
  ['no right', [{ status: 403, body: 'AccessDenied' }], 'PERMISSION_DENIED', []],
  ['too large', [{ status: 413 }], 'TOO_LARGE', []],
  ['expired twice', [EXPIRED, EXPIRED], 'STS_EXPIRED', ['cos/sts', 'storage']],
  ['expired, then lost', [EXPIRED, { lost: 'request' }], 'NETWORK', ['cos/sts', 'storage']],
  ['expired, then well', [EXPIRED], 'uploaded', ['cos/sts', 'storage', 'files', 'cos/sign']],
])('the storage answers: %s', async (_, faults, outcome, then) => {
  for (const fault of faults) backend.levers.planFault({ path: STORAGE, ...fault })
  const error = await failureOf(uploadFile(photo(), 'avatar'))
  expect(error instanceof CosError ? error.code : error).toBe(outcome)
  expect(asked).toEqual(['cos/sts', 'storage', ...then])
})

test.each([{ status: 500 }, { lost: 'request' as const }])(
  'the relay takes over after %p',
  async (fault) => {
    backend.levers.planFault({ path: STORAGE, ...fault })
    backend.levers.planFault({ path: '/api/v1/files', status: 400 })
    const percents: number[] = []
    const result = await uploadFile(photo(), 'avatar', (percent) => percents.push(percent))
    expect(result).toMatchObject({ viaRelay: true, fileId: 0 })
    expect(result.key).toMatch(/^upload\/.+\.jpg$/)
    expect(await (await fetch(result.url)).text()).toBe('picture')
    expect(percents.slice(-3)).toEqual([0, 50, 100])
  },
)

test.each<[string, object, string]>([
  ['no key', { status: 200, body: {} }, '备用通道返回缺少 key：{}'],
  ['an empty answer', { status: 200, body: '' }, '备用通道返回缺少 key：(空)'],
  ['a page', { status: 200, body: '<html>' }, '备用通道响应解析失败：'],
  ['a refusal', { status: 502 }, '备用通道上传失败(HTTP 502)'],
  ['nothing', { lost: 'request' }, '网络异常，请检查网络后重试（备用通道连接失败）'],
])('the relay answers with %s', async (_, fault, text) => {
  backend.levers.planFault({ path: STORAGE, status: 500 })
  backend.levers.planFault({ path: RELAY, ...fault })
  const error = await failureOf(uploadFile(photo(), 'avatar'))
  expect(error).toMatchObject({ code: 'NETWORK' })
  expect(describeCosError(error)).toContain(
    `网络异常，请检查网络后重试（直传通道：上传失败(HTTP 500)；备用通道：${text}`,
  )
})

test('a transfer can be cancelled; between transfers the upload goes on', async () => {
  const cancelAtFirstStep = () =>
    uploadFile(photo(), 'avatar', (_, id) => setTimeout(() => cancelUpload(id)))

  backend.levers.planFault({ path: STORAGE, delay: 60_000 })
  expect(describeCosError(await failureOf(cancelAtFirstStep()))).toBe('已取消上传')

  backend.levers.planFault({ path: STORAGE, status: 500 })
  backend.levers.planFault({ path: RELAY, delay: 60_000 })
  expect(describeCosError(await failureOf(cancelAtFirstStep()))).toMatch(/备用通道：已取消上传）$/)

  const result = await uploadFile(photo(), 'avatar', (percent, id) => {
    if (percent === 100) setTimeout(() => cancelUpload(id))
  })
  expect(result.url).not.toBe('')
})

test('failures around the transfer: credentials, registration, address', async () => {
  backend.levers.planFault({ path: '/api/v1/cos/sts', status: 400, body: { error: '暂停上传' } })
  expect(await failureOf(uploadFile(photo(), 'avatar'))).toBeInstanceOf(ApiError)
  backend.levers.planFault({ path: '/api/v1/cos/sts', status: 200, body: { credentials: {} } })
  expect(await failureOf(uploadFile(photo(), 'avatar'))).toMatchObject({
    code: 'STS_EXPIRED',
    message: '临时密钥签发失败',
  })
  backend.levers.planFault({ path: '/api/v1/files', status: 400, body: { error: '维护中' } })
  expect(await failureOf(uploadFile(photo(), 'avatar'))).toMatchObject({
    code: 'NETWORK',
    message: '文件已上传但登记失败：维护中',
  })
  backend.levers.planFault({ path: '/api/v1/cos/sign', status: 200, body: {} })
  expect(await uploadFile(photo(), 'avatar')).toMatchObject({ url: '' })
})

test('app and storage sign alike, as in the example that the service publishes', () => {
  const secretKey = 'BQYIM75p8x0iWVFSIgqEKwFprpRSVHlz'
  const keyTime = '1557989151;1557996351'
  const path = '/exampleobject(腾讯云)'
  const headers: [string, string][] = [
    ['content-length', '13'],
    ['content-md5', 'mQ/fVh815F3k6TAUm8m0eg=='],
    ['content-type', 'text/plain'],
    ['date', 'Thu, 16 May 2019 06:45:51 GMT'],
    ['host', 'examplebucket-1250000000.cos.ap-beijing.myqcloud.com'],
    ['x-cos-acl', 'private'],
    ['x-cos-grant-read', 'uin="100000000011"'],
  ]
  const published = '3b8851a11a569213c17ba8fa7dcf2abec6935172'
  expect(cosSignature(secretKey, keyTime, 'put', path, headers)).toBe(published)
  expect(signAtBackend({ secretKey, keyTime, method: 'PUT', path, headers })).toBe(published)
})

test('a recording that is too long for the storage still reaches its order', async () => {
  const id = 4
  for (const move of ['arrive', 'start'] as const) backend.levers.playOrder({ id, move })
  await clearAuth('family')
  await writeAuth('caregiver', backend.levers.signIn({ role: 'caregiver', phone: '13800000101' }))
  const hours = photo({ name: 'take.aac', mimeType: 'audio/aac', size: 31 * 1024 * 1024 })
  const { key } = await uploadServiceRecording(hours, id)
  expect(backend.levers.records('service_orders')[id - 1]).toMatchObject({ recording: key })
})
