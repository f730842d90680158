import { clientOf } from '@backend/client'
import type { Platform } from '@backend/core/platform'
import AsyncStorage from '@react-native-async-storage/async-storage'
import {
  arriveAt,
  failRead,
  gone,
  press,
  pressText,
  pressTwice,
  retry,
  see,
  tick,
  type,
} from '@test/gestures'
import { passCaptcha } from '@test/pass-captcha'
import { renderApp } from '@test/render-app'
import { type Href, router } from 'expo-router'
import { act, screen, waitFor, within } from 'expo-router/testing-library'
import { readAuthByRole } from '@/core/logins/saved-logins'

const mockWechat = {
  registerApp: async () => ({ success: true }),
  isWechatInstalled: async () => ({ success: true }),
  sendAuthRequest: jest.fn(),
}
jest.mock('expo-native-wechat', () => mockWechat)

const CONSENT = '阅读并同意登录协议'
const PASSWORD_LOGIN = '/api/v1/auth/family-password-login'

const button = (name: string) => screen.getByRole('button', { name })

/** The app with a login page on top. */
async function openLogin(path = '/family-login', start = path) {
  const backend = await renderApp(start)
  if (start !== path) await act(async () => router.push(path))
  // A test system ticks by itself once it has listed what to agree to.
  await waitFor(() => expect(screen.getByRole('checkbox', { hidden: true })).toBeChecked())
  const lastCode = () => /\d{6}/.exec(backend.levers.smsOutbox().at(-1)?.text ?? '')?.[0] ?? ''
  return { backend, lastCode }
}

async function logInByPassword(phone: string, password: string) {
  type('手机号', phone)
  await press('切换到账号密码登录')
  type('密码', password)
  await press('提交密码登录')
}

/** What was signed of the two agreements under the login; orders sign contracts of their own. */
const signedAtLogin = ({ levers }: Platform) =>
  (levers.records('agreement_signatures') as { agreementId?: number }[]).filter(
    ({ agreementId }) => agreementId === 1 || agreementId === 2,
  )

test('a new number logs in by code, signs what it agreed to and is remembered', async () => {
  const { backend, lastCode } = await openLogin('/family-login', '/')
  expect(button('获取验证码')).toBeDisabled()
  type('手机号', '13912345678')
  await press('获取验证码')
  await passCaptcha(backend)
  await screen.findByText('验证码已发送，请注意查收短信')
  expect(button('重新获取（60s）')).toBeDisabled()

  type('请输入6位验证码', lastCode().slice(1))
  expect(button('提交验证码登录')).toBeDisabled()
  type('请输入6位验证码', lastCode())
  // What may have created an account is not sent again by itself.
  backend.levers.planFault({ path: '/api/v1/auth/login', status: 500, body: { error: '稍后再试' } })
  await press('提交验证码登录')
  await see('稍后再试')
  // One signature that fails keeps nobody from the others, nor from the app.
  backend.levers.planFault({ path: '/api/v1/agreements/sign', status: 400 })
  await press('提交验证码登录')
  await arriveAt('/')

  // The login page is gone: no way leads back to it.
  expect(router.canGoBack()).toBe(false)
  expect(signedAtLogin(backend)).toMatchObject([{ agreementId: 2 }])
  expect(await AsyncStorage.getItem('family:lastPhone')).toBe('13912345678')
  expect(await AsyncStorage.getItem('family:agreementVersions')).toBe('{"1":"1.0","2":"1.0"}')
})

test('a password goes out without blanks around it, to the endpoint of its role', async () => {
  await AsyncStorage.setItem('qinghecare:last_phone', '13800000101')
  await openLogin('/caregiver-quick-login')
  await screen.findByDisplayValue('13800000101')
  await logInByPassword('13800000101', ' Qinghe2026 ')
  await waitFor(async () => expect((await readAuthByRole('caregiver'))?.token).toBeTruthy())
})

test.each([
  // What a guard has replaced is opened again, with all that it was opened with.
  '/family/order-detail?id=4&from=a%26b',
  '/orders/4',
])('a login returns to %s, which asked for it', async (address) => {
  await renderApp('/')
  await act(async () => router.push(address as Href))
  await arriveAt('/family-login')
  await waitFor(() => expect(screen.getByRole('checkbox', { hidden: true })).toBeChecked())
  await logInByPassword('13800000001', 'Qinghe2026')
  await waitFor(() => expect(screen).toHavePathnameWithParams(address))
  act(() => router.back())
  await arriveAt('/')
})

test('whoever goes back during the login is not taken elsewhere', async () => {
  const { backend } = await openLogin('/family-login', '/about')
  backend.levers.planFault({ path: '/api/v1/agreements/sign', delay: 200 })
  await logInByPassword('13800000001', 'Qinghe2026')
  await waitFor(async () => expect((await readAuthByRole('family'))?.token).toBeTruthy())
  await press('返回')
  await arriveAt('/about')
  await waitFor(async () => expect(await AsyncStorage.getItem('family:lastPhone')).toBeTruthy())
  await act(async () => {})
  expect(screen).toHavePathname('/about')
})

test.each([
  [{ status: 400, body: { error: '账号或密码不正确' } }, '账号或密码不正确'],
  [{ status: 200, body: { profile: {} } }, '网络异常，请检查网络后重试'],
  [{ status: 403, body: { code: 'ACCOUNT_DELETED', error: '该账号已注销' } }, '该账号已注销'],
])('refused by %j', async (answer, text) => {
  const { backend } = await openLogin()
  backend.levers.planFault({ path: PASSWORD_LOGIN, ...answer })
  await logInByPassword('13800000001', 'x')
  expect(await screen.findByText(text)).toBeOnTheScreen()
  expect(screen.queryByText('恢复账号')).toBeNull()
  expect(button('提交密码登录')).toBeEnabled()
  expect(await readAuthByRole('family')).toBeNull()
})

test('a deleted account comes back with a code of its own', async () => {
  const { backend, lastCode } = await openLogin('/family-login?phone=13800000003&oneKey=1')
  await passCaptcha(backend)
  await screen.findByText('验证码已发送，请注意查收短信')
  type('请输入6位验证码', lastCode())
  await press('提交验证码登录')

  await screen.findByText(/^该账号已提交注销，冷静期至 \d{4}-\d\d-\d\d \d\d:\d\d。验证/)
  const dialog = within(screen.getByLabelText('恢复账号'))
  // The countdown is the one of the form below.
  expect(dialog.getByText(/^\d+s$/)).toBeOnTheScreen()
  await press('确认恢复并登录')
  await screen.findByText('请输入6位验证码')

  type('短信验证码', lastCode())
  await press('确认恢复并登录')
  await arriveAt('/')
  expect((await readAuthByRole('family'))?.profile?.phone).toBe('13800000003')
})

test('WeChat logs in once the agreements are ticked, and signs none', async () => {
  const { backend } = await openLogin()
  const ask = clientOf(backend)
  mockWechat.sendAuthRequest.mockImplementation(async () => {
    const start = await ask('POST', '/api/v1/auth/oauth/wechat/start', { body: { role: 'family' } })
    const ticket = new URL(start.body.url, 'http://localhost').searchParams.get('ticket')
    const body = { ticket, userId: 'user-1' }
    return { errorCode: 0, data: (await ask('POST', '/api/v1/auth/authorize', { body })).body }
  })
  await tick(CONSENT)
  await press('微信登录')
  await screen.findByText('请先阅读并同意用户服务协议')
  expect(mockWechat.sendAuthRequest).not.toHaveBeenCalled()

  await tick(CONSENT)
  backend.levers.planFault({
    path: '/api/v1/auth/oauth/wechat/mobile',
    status: 500,
    body: { error: '稍后再试' },
  })
  await press('微信登录')
  await see('稍后再试')

  backend.levers.planFault({ path: '/api/v1/auth/oauth/wechat/mobile', delay: 500 })
  await pressTwice('微信登录')
  expect(button('支付宝登录')).toBeDisabled()
  await see('登录成功')
  await arriveAt('/')
  expect(mockWechat.sendAuthRequest).toHaveBeenCalledTimes(2)
  expect(signedAtLogin(backend)).toEqual([])
})

test('agreements that failed to load offer a retry, and only their mark gives consent', async () => {
  await renderApp('/family-login', {
    before: (backend) => failRead(backend, '/api/v1/agreements/login-list'),
  })
  await see('协议加载失败，请稍后重试')
  await retry()
  await waitFor(() => expect(screen.getByRole('checkbox')).toBeChecked())
  await pressText(/未注册手机号将自动注册/)
  expect(screen.getByRole('checkbox')).toBeChecked()
  await tick(CONSENT)
  expect(screen.getByRole('checkbox')).not.toBeChecked()
})

test('what is published while the login page is open is read and ticked before it is signed', async () => {
  const { backend } = await openLogin()
  const hq = clientOf(backend, { username: 'hq' })
  const versions = '/api/v1/admin/agreements/1/versions'
  const { id } = (await hq('POST', versions, { body: { content: '新条款' } })).body.version
  await hq('POST', `${versions}/${id}/publish`)

  await logInByPassword('13800000001', 'Qinghe2026')
  await see('登录协议已更新，请重新阅读并勾选')
  expect(await readAuthByRole('family')).toBeNull()
  expect(button('提交密码登录')).toBeDisabled()
  await pressText('《用户服务协议》')
  await see('新条款')
  await press('关闭')
  await tick(CONSENT)
  // Without an answer to what is in force, nobody is kept out.
  backend.levers.planFault({ path: '/api/v1/agreements/login-list', status: 500 })
  await press('提交密码登录')
  await arriveAt('/')
  const signed = signedAtLogin(backend) as { versionId?: number }[]
  expect(signed.map(({ versionId }) => versionId)).toEqual([id, 2])
})

test('a channel that the platform closes leaves the open page', async () => {
  const { backend } = await openLogin()
  await see('支付宝')
  const body = { version: 'next', socialLogin: { wechat: true, alipay: false } }
  backend.levers.planFault({ path: '/api/v1/catalog/site-config', status: 200, body, times: 99 })
  await gone('支付宝')
  await see('微信')
})

test('who gets no further is told whom to call, at the login and at its check', async () => {
  await openLogin()
  await press('遇到问题')
  await press(/^拨打.*400-000-0000$/)
  await press('知道了')
  await gone('400-000-0000')
  type('手机号', '13912345678')
  await press('获取验证码')
  await press('我不会')
  await see('400-000-0000')
})
