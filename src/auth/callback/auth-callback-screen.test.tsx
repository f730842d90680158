import { answer, answerWithLoginPage, arriveAt, press, see } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { act, screen } from 'expo-router/testing-library'
import { readAuthByRole } from '@/core/logins/saved-logins'

const XIAOWEN = { role: 'family', phone: '13800000001' } as const
const LAOZHOU = { role: 'family', phone: '13800000002' } as const
const CAREGIVER = { role: 'caregiver', phone: '13800000101' } as const

/** Opens the app on a link that brings the login of `as`. */
async function openLink(
  as: { role: string; phone: string },
  params: Record<string, string> = {},
  saved?: typeof XIAOWEN,
) {
  let token = ''
  const backend = await renderApp('/about', {
    login: saved,
    before: ({ levers }) => {
      token = levers.signIn(as).token
    },
  })
  const query = new URLSearchParams({ token, role: as.role, ...params })
  act(() => router.push(`/auth-callback?${query}`))
  return { backend, token }
}

const savedName = async (role: 'family' | 'caregiver') =>
  (await readAuthByRole(role))?.profile?.nickname

test.each([
  { as: XIAOWEN, toast: '登录成功', name: '晓雯' },
  { as: CAREGIVER, toast: '登录成功，欢迎回来', name: '王秀兰' },
])('a confirmed $as.role login opens its home', async ({ as, toast, name }) => {
  await openLink(as, { profile: '{broken' })
  expect(await screen.findByText(new RegExp(`将登录「${name}」`))).toBeTruthy()
  expect(await readAuthByRole(as.role)).toBeNull()
  await answer('登录')
  expect(await screen.findByText(toast)).toBeTruthy()
  // The family app has no hall: its guard leads on to the family's home.
  await arriveAt('/')
  expect(await savedName(as.role)).toBe(name)
})

test.each([
  ['an error of the backend', { error: '用户取消了授权' }, '用户取消了授权'],
  ['no token', { token: '' }, '回调参数缺失，请重新发起登录'],
  ['a refused token', { token: 'stale' }, '登录已过期，请重新登录'],
  ["another role's token", { role: 'caregiver' }, '登录信息不一致，请重新发起登录'],
  ["another account's profile", { profile: '{"id":99}' }, '登录信息不一致，请重新发起登录'],
])('%s logs nobody in', async (_, params, text) => {
  await openLink(LAOZHOU, params, XIAOWEN)
  expect(await screen.findByText(text)).toBeTruthy()
  expect(await savedName('family')).toBe('晓雯')
  expect(await readAuthByRole('caregiver')).toBeNull()

  await press('返回重新登录')
  // In the family app both roles' login pages are the family's.
  await arriveAt('/family-login')
})

test('a link replaces the login of another account only when the user agrees', async () => {
  await openLink(LAOZHOU, {}, XIAOWEN)
  expect(await screen.findByText(/已登录「晓雯」，继续将更换为「老周」/)).toBeTruthy()
  expect(await savedName('family')).toBe('晓雯')
  await answer('取消')
  await arriveAt('/')
  expect(await savedName('family')).toBe('晓雯')
})

test('the user agrees to another account', async () => {
  await openLink(LAOZHOU, {}, XIAOWEN)
  await answer('更换账号')
  await arriveAt('/')
  expect(await savedName('family')).toBe('老周')
})

test('a new login of the same account asks nothing', async () => {
  const { token } = await openLink(XIAOWEN, {}, XIAOWEN)
  expect(await screen.findByText('登录成功')).toBeTruthy()
  expect((await readAuthByRole('family'))?.token).toBe(token)
})

test("a wireless network's login page confirms no token", async () => {
  const backend = await renderApp('/about')
  answerWithLoginPage(backend, '/api/v1/auth/session')
  act(() => router.push('/auth-callback?role=family&token=forged'))
  await see('网络异常，请检查网络后重试')
  expect(await readAuthByRole('family')).toBeNull()
})
