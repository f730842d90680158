import { clientOf } from '../client'
import { authWorld, bearer } from './auth-test-world'
import { givePass } from './outside-login/passes'

test('an account takes a free number, and moves to another one', async () => {
  const { backend, ask, codeFor, later } = authWorld()
  const code = backend.transact((db) =>
    givePass(db, Date.parse('2026-03-05T08:30:00+08:00'), { channel: 'wechat', userId: 'user-1' }),
  )
  const login = await ask('POST', '/api/v1/auth/oauth/wechat/mobile', {
    body: { role: 'family', code },
  })
  const own = (method: string, path: string, body?: object) =>
    ask(method, `/api/v1/auth/${path}`, { body, ...bearer(login) })
  const taken = '13800000002'
  const first = '13900000001'
  const second = '13900000002'
  expect((await own('GET', 'phone-status')).body).toEqual({ bound: false })

  const bind = (phone: string) => own('POST', 'bind-phone', { phone, code: codeFor(phone, 'bind') })
  expect((await bind(taken)).body.code).toBe('PHONE_TAKEN')
  expect((await bind(first)).body).toEqual({ ok: true, phoneMasked: '139****0001' })
  expect((await bind(second)).body.code).toBe('PHONE_BOUND')
  expect((await own('GET', 'session')).body.profile.phone).toBe(first)

  const oldCode = codeFor(first, 'change_old')
  const newCode = codeFor(second, 'change_new')
  const wrong = [oldCode, newCode].includes('000000') ? '111111' : '000000'
  const change = (changes: object) =>
    own('POST', 'change-phone', { oldPhone: first, oldCode, newPhone: second, newCode, ...changes })
  expect((await change({ oldPhone: taken })).body.code).toBe('OLD_PHONE_WRONG')
  expect((await change({ newPhone: first })).body.code).toBe('SAME_PHONE')
  expect((await change({ oldCode: wrong })).body.code).toBe('OLD_CODE_INVALID')
  // The code that was right need not be asked for again.
  expect((await change({ newCode: wrong })).body.code).toBe('NEW_CODE_INVALID')
  expect((await change({})).body).toEqual({ ok: true, phoneMasked: '139****0002' })
  expect((await own('GET', 'phone-status')).body).toEqual({
    bound: true,
    phoneMasked: '139****0002',
  })

  // The old number is free, and other roles are other accounts.
  later(60_000)
  const caregiver = clientOf(backend, { role: 'caregiver', phone: '13800000101' })
  const moved = await caregiver('POST', '/api/v1/auth/change-phone', {
    body: {
      oldPhone: '13800000101',
      oldCode: codeFor('13800000101', 'change_old'),
      newPhone: second,
      newCode: codeFor(second, 'change_new'),
    },
  })
  expect(moved.status).toBe(200)
})
