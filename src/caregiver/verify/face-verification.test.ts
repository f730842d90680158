import { createBackend } from '@backend/backend'
import { clientOf } from '@backend/client'
import { markAuthHydrated, setAuthToken } from '@/core/api/api'
import { runFaceVerification, setFaceIdAdapter } from './face-verification'

const login = { role: 'caregiver', phone: '13800000101' } as const
const LICENSE = '/api/v1/face/license'
const RESULT = '/api/v1/face/verify-result'
const HERS = 4

let backend: ReturnType<typeof createBackend>
let now: number
const reported = () => backend.levers.records('face_checks')

beforeEach(() => {
  now = Date.parse('2026-05-01T09:30:00+08:00')
  backend = createBackend({ now: () => now })
  globalThis.fetch = (input, init) => backend.fetch(new Request(input, init))
  setAuthToken(backend.levers.signIn(login).token)
  markAuthHydrated()
})

// This test comes first: a provider, once installed, stays.
test('without a provider a check fails and is not held against the caregiver', async () => {
  expect(await runFaceVerification('service_start', HERS)).toMatchObject({
    result: 'failed',
    reason: '人脸核身服务未就绪，请稍后重试或联系管理员',
  })
  expect(reported()).toEqual([])
})

test.each([
  ['暂停服务', { status: 400, body: { error: '暂停服务' } }],
  ['license_unavailable', { lost: 'request', times: 2 } as const],
])('without a licence it is skipped: %s', async (reason, fault) => {
  backend.levers.planFault({ path: LICENSE, ...fault })
  expect(await runFaceVerification('service_end', HERS)).toMatchObject({
    result: 'skipped',
    reason,
  })
  expect(reported()).toMatchObject([{ result: 'skipped', reason, order_id: HERS }])
})

test('three failures lock their trigger for the day', async () => {
  let passed = false
  setFaceIdAdapter({ startFaceVerify: async () => ({ passed }) })
  const run = () => runFaceVerification('service_start', HERS)
  expect([await run(), await run(), await run(), await run()]).toMatchObject([
    { result: 'failed', attempts: 1, locked: false },
    { attempts: 2, locked: false },
    { attempts: 3, locked: true },
    { reason: 'locked', locked: true },
  ])
  expect(reported()).toHaveLength(3)
  passed = true
  expect(await runFaceVerification('register')).toMatchObject({ result: 'passed' })
  now += 86_400_000
  expect(await run()).toMatchObject({ result: 'passed', attempts: 0 })
})

test("a result needs the caller's own licence, once, and her own order", async () => {
  const ask = clientOf(backend, login)
  const other = clientOf(backend, { ...login, phone: '13800000104' })
  const trigger = 'service_start'
  const { nonce } = (await ask('POST', LICENSE, { body: { trigger } })).body
  const send = async (as: typeof ask, targetId?: number) =>
    (await as('POST', RESULT, { body: { trigger, nonce, result: 'passed', targetId } })).status
  expect([await send(other), await send(ask, 5), await send(ask), await send(ask)]).toEqual([
    400, 404, 200, 400,
  ])
})
