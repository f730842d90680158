import { createBackend } from '../backend'
import { clientOf } from '../client'

const PATH = '/api/v1/admin/config/ocr'

test('every recognition obeys the settings and is counted, also when it is refused', async () => {
  const backend = createBackend()
  const hq = clientOf(backend, { username: 'hq' })
  const family = clientOf(backend, { role: 'family', phone: '13800000001' })
  const nurse = clientOf(backend, { role: 'caregiver', phone: '13800000101' })
  const set = async (changes: object) =>
    hq('POST', PATH, { body: { ...(await hq('GET', PATH)).body, ...changes } })
  const codes = async () =>
    [
      await family('POST', '/api/v1/family/id-card/ocr'),
      await nurse('POST', '/api/v1/caregiver/id-card/ocr'),
      await nurse('POST', '/api/v1/caregiver/cert/ocr'),
    ].map(({ body }) => body.code)
  const probe = async () => [
    (await hq('POST', `${PATH}/test`)).body.conclusion,
    (await hq('GET', PATH)).body.quotaStatus,
  ]

  await set({ enabled: false })
  expect(await codes()).toEqual(Array(3).fill('OCR_NOT_CONFIGURED'))
  await set({ enabled: true, provider: 'tencent-ocr' })
  expect(await codes()).toEqual(Array(3).fill('OCR_NOT_CONFIGURED'))
  expect(await probe()).toEqual(['not_configured', 'unconfigured'])
  await set({ secretId: 'the-secret-id', secretKey: 'the-secret-key' })
  expect(await probe()).toEqual(['success', 'normal'])
  backend.levers.failConnection({ service: 'recognition', status: 'quota_exhausted' })
  expect(await codes()).toEqual(Array(3).fill('OCR_QUOTA_EXCEEDED'))
  expect(await probe()).toEqual(['quota_exhausted', 'exhausted'])

  expect((await hq('GET', `${PATH}/usage?days=7`)).body).toMatchObject({
    totals: { total: 9, successRate: 0 },
    failCodes: [
      { code: 'OCR_NOT_CONFIGURED', count: 6 },
      { code: 'OCR_QUOTA_EXCEEDED', count: 3 },
    ],
    daily: [
      { provider: 'llm', fail: 3 },
      { provider: 'tencent-ocr', fail: 6 },
    ],
  })
  expect((await clientOf(backend, { username: 'hq-ops' })('GET', PATH)).status).toBe(403)
})
