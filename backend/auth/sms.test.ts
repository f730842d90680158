import { createBackend } from '../backend'
import { clientOf } from '../client'
import { type SmsScene, sendSmsCode, spendSmsCode } from './sms-codes'

const PHONE = '13900000009'
const MINUTE = 60_000

function setUp() {
  const backend = createBackend()
  // Noon in China, so that no test crosses midnight unasked.
  backend.levers.setClock('2026-03-02T12:00:00+08:00')
  const post = (path: string, body: object) => clientOf(backend)('POST', path, { body })
  const newest = <Row>(name: string) => backend.levers.records(name).at(-1) as unknown as Row

  async function slider(missBy = 0) {
    const { body } = await clientOf(backend)('GET', '/api/v1/sms/slider-captcha')
    const { gapX } = newest<{ gapX: number }>('slider_captchas')
    const { captchaId } = body
    const verify = (x: unknown) => post('/api/v1/sms/slider-captcha/verify', { captchaId, x })
    await verify(gapX + missBy)
    return { captchaType: 'slider', captchaId, gapX, verify }
  }
  async function picture() {
    const { body } = await clientOf(backend)('GET', '/api/v1/sms/captcha')
    const { code } = newest<{ code: string }>('picture_captchas')
    expect(body.svg).not.toMatch(new RegExp(`<text|>${code}<`))
    return { captchaType: 'image', captchaId: body.captchaId, captcha: code }
  }
  const send = async (scene: string, phone = PHONE, proof: object | undefined = undefined) =>
    post('/api/v1/sms/send', { phone, scene, ...(proof ?? (await slider())) })
  return { backend, post, slider, picture, send }
}

test('every way to a code takes either captcha, once', async () => {
  const { backend, post, slider, picture } = setUp()
  const refused = { status: 400, body: { code: 'SMS_CAPTCHA_INVALID' } }
  const ways = [
    ['/api/v1/sms/send', { phone: PHONE, scene: 'bind' }],
    ['/api/v1/auth/sms', { phone: PHONE }],
    ['/api/v1/auth/admin-sms-send', { phone: '13800000201' }],
  ] as const
  for (const [path, body] of ways) {
    for (const proof of [await slider(), await picture()]) {
      const expected = { ok: true, devCode: expect.stringMatching(/^\d{6}$/) }
      expect((await post(path, { ...body, ...proof })).body).toMatchObject(expected)
      expect(await post(path, { ...body, ...proof })).toMatchObject(refused)
      backend.levers.advanceClock(MINUTE)
    }
    const unsolved = await slider(40)
    const old = await picture()
    const wrong = await picture()
    for (const proof of [{}, unsolved, { ...wrong, captcha: '1111' }, wrong]) {
      expect(await post(path, { ...body, ...proof })).toMatchObject(refused)
    }
    backend.levers.advanceClock(5 * MINUTE)
    expect(await post(path, { ...body, ...old })).toMatchObject(refused)
  }
  expect(backend.levers.smsOutbox()).toHaveLength(6)
})

test('one captcha asks about one console phone', async () => {
  const { post, slider } = setUp()
  const proof = await slider()
  const ask = (phone: string) => post('/api/v1/auth/admin-sms-send', { phone, ...proof })
  expect(await ask(PHONE)).toMatchObject({ status: 400, body: { code: 'NO_CONSOLE_ACCOUNT' } })
  expect(await ask('13800000201')).toMatchObject({ body: { code: 'SMS_CAPTCHA_INVALID' } })
})

test('the slider puzzle allows five tries, some minutes, and no odd numbers', async () => {
  const { backend, slider } = setUp()
  const { gapX, verify } = await slider(9)
  for (const x of [gapX - 9, null, `${gapX}`]) expect((await verify(x)).body).toEqual({ ok: false })
  expect((await verify(0)).body).toMatchObject({ error: '尝试次数过多，请刷新' })
  expect((await verify(gapX)).body).toMatchObject({ error: '验证已过期，请刷新' })

  const late = await slider(40)
  backend.levers.advanceClock(5 * MINUTE)
  expect((await late.verify(late.gapX)).status).toBe(400)
})

test('a number gets a code a minute for each purpose, and ten logins a day', async () => {
  const { backend, send } = setUp()
  expect((await send('login')).status).toBe(200)
  expect(await send('login')).toMatchObject({
    status: 429,
    body: { error: '验证码发送太频繁，请60秒后再试' },
  })
  expect((await send('reset')).status).toBe(200)
  for (let sent = 1; sent < 10; sent++) {
    backend.levers.advanceClock(MINUTE)
    expect((await send('login')).status).toBe(200)
  }
  backend.levers.advanceClock(MINUTE)
  expect(await send('login')).toMatchObject({ status: 429, body: { code: 'SMS_DAY_LIMIT' } })
  expect((await send('login', '13900000008')).status).toBe(200)
  backend.levers.advanceClock(12 * 60 * MINUTE)
  expect((await send('login')).status).toBe(200)
})

test('one sender cannot write to a hundred numbers', () => {
  const { backend } = setUp()
  const now = Date.parse('2026-03-02T12:00:00+08:00')
  const sendTo = (count: number, sender: string) =>
    backend.transact((db) => {
      for (let at = 0; at < count; at++) {
        sendSmsCode(db, { phone: `139001${10_000 + at}`, scene: 'reset', now, sender })
      }
    })
  expect(() => sendTo(100, '203.0.113.9')).toThrow('过于频繁')
  expect(() => sendTo(1, '203.0.113.10')).not.toThrow()
})

test('a code opens one thing once, for five minutes and five tries', async () => {
  const { backend, send } = setUp()
  const spend = (scene: SmsScene, code: string, phone = PHONE) =>
    backend.transact((db) =>
      spendSmsCode(db, { phone, scene, code, now: Date.parse('2026-03-02T12:04:59+08:00') }),
    )
  const { devCode } = (await send('login')).body
  expect(spend('reset', devCode)).toBeDefined()
  expect(spend('login', devCode, '13900000008')).toBeDefined()
  for (let tries = 1; tries < 5; tries++) expect(spend('login', 'x')).toBeDefined()
  expect(spend('login', devCode)).toBeUndefined()
  expect(spend('login', devCode)?.message).toBe('验证码不正确或已过期')

  const { devCode: guessed } = (await send('reset')).body
  for (let tries = 1; tries <= 5; tries++) expect(spend('reset', 'x')).toBeDefined()
  expect(spend('reset', guessed)).toBeDefined()
})

test('in production no answer tells the code', async () => {
  process.env.BACKEND_ENV = 'prod'
  try {
    expect((await setUp().send('login')).body).toEqual({ ok: true })
  } finally {
    delete process.env.BACKEND_ENV
  }
})
