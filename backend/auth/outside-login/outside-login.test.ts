import { MINUTE } from '../../core/clock'
import { saveSetting } from '../../core/settings'
import { authWorld } from '../auth-test-world'

const WAYS = [
  ['wechat', 'oauth/wechat', 'code'],
  ['alipay', 'alipay', 'authCode'],
] as const

test.each(WAYS)('%s: start, agree on the page, log in', async (channel, way, field) => {
  const { backend, ask, later } = authWorld()
  const start = async () =>
    (await ask('POST', `/api/v1/auth/${way}/start`, { body: { role: 'family' } })).body
      .url as string
  const ticketOf = (url: string) => new URL(url, 'http://localhost').searchParams.get('ticket')
  const agree = async (url: string, userId = 'user-1') =>
    ask('POST', '/api/v1/auth/authorize', { body: { ticket: ticketOf(url), userId } })
  const logIn = (code: string, role = 'family') =>
    ask('POST', `/api/v1/auth/${way}/mobile`, { body: { role, [field]: code } })

  const url = await start()
  const page = await backend.fetch(new Request(`http://localhost${url}`))
  expect(page.headers.get('content-type')).toBe('text/html; charset=utf-8')
  expect(await page.text()).toContain(`data-channel="${channel}"`)

  const { code } = (await agree(url)).body
  expect((await agree(url)).status).toBe(400)
  // A ticket is no code.
  expect((await logIn(ticketOf(await start())!)).status).toBe(400)
  const first = await logIn(code)
  expect(first.body).toMatchObject({
    isNewUser: true,
    role: 'family',
    profile: { nickname: '小满' },
  })
  expect((await logIn(code)).body.code).toBe('AUTH_CODE_INVALID')

  const again = await logIn((await agree(await start())).body.code)
  expect(again.body).toMatchObject({ isNewUser: false, profile: { id: first.body.profile.id } })

  const late = (await agree(await start())).body.code
  const lateUrl = await start()
  later(5 * MINUTE)
  expect((await logIn(late)).status).toBe(400)
  expect((await backend.fetch(new Request(`http://localhost${lateUrl}`))).status).toBe(410)

  const fresh = (await agree(await start())).body.code
  backend.transact((db) => saveSetting(db, 'social_login', { [channel]: false }))
  expect((await logIn(fresh)).body.code).toBe('CHANNEL_OFF')
  const closed = await ask('POST', `/api/v1/auth/${way}/start`, { body: { role: 'family' } })
  expect(closed.body.code).toBe('CHANNEL_OFF')
})
