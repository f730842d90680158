import { clientOf } from '../client'
import { MINUTE } from '../core/clock'
import { authWorld } from './auth-test-world'

const CONFIG = '/api/v1/admin/config'
const phone = '13900000009'

test('the templates word the messages, and the log keeps neither text nor code', async () => {
  const { backend, codeFor, later } = authWorld()
  const hq = clientOf(backend, { username: 'hq' })
  const body = { login: '口令{code}', reviewPass: '', reviewReject: '未过：{reason}' }
  await hq('PUT', `${CONFIG}/sms-templates`, { body })
  const code = codeFor(phone)
  const { id } = backend.levers.signIn({ role: 'caregiver', phone: '13800000112' }).profile
  const verdict = { approve: false, reason: '$& {code}' }
  await hq('POST', `/api/v1/admin/caregivers/${id}/review`, { body: verdict })
  expect(backend.levers.smsOutbox().map(({ text }) => text)).toEqual([
    `【晴禾乐居】口令${code}`,
    '【晴禾乐居】未过：$& {code}',
  ])

  later(MINUTE)
  backend.levers.failSms({ phone })
  const refused = await hq('POST', '/api/v1/admin/accounts/grant-sms', { body: { phone } })
  expect([refused.body.code, backend.levers.smsOutbox().length]).toEqual(['SMS_NOT_SENT', 2])
  expect((await hq('GET', `${CONFIG}/sms-logs?page=1&phone=${phone}`)).body.items).toEqual([
    expect.objectContaining({ status: 'failed', scene: '开通城市管理后台授权' }),
    {
      id: 1,
      phone: '139****0009',
      status: 'success',
      scene: '登录',
      createdAt: '2026-03-05T08:30:00+08:00',
    },
  ])
})

test.each([
  ['hq', 200],
  ['hq-qc', 403],
  ['chengdu', 403],
])('%s gets %d for the settings, also in an inspection', async (username, status) => {
  const ask = clientOf(authWorld().backend, { username })
  const body = { login: '{code}', days: 45, name: '心理咨询师证' }
  const sent = { body, headers: { 'x-inspect-region': '1' } }
  const answers = [
    await ask('PUT', `${CONFIG}/sms-templates`, sent),
    await ask('PUT', `${CONFIG}/cert-expiry-days`, sent),
    await ask('POST', '/api/v1/admin/cert-types', sent),
    await ask('GET', `${CONFIG}/sms-logs`),
  ]
  expect(answers.map((answer) => answer.status)).toEqual(Array(4).fill(status))
})
