import { clientOf } from '@backend/client'
import AsyncStorage from '@react-native-async-storage/async-storage'
import { passCaptcha } from '@test/pass-captcha'
import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { act, fireEvent, screen, waitFor, within } from 'expo-router/testing-library'
import { readAuthByRole } from '@/core/logins/saved-logins'

const mockWechat = {
  registerApp: async () => ({ success: true }),
  isWechatInstalled: async () => ({ success: true }),
  sendAuthRequest: jest.fn(),
}
jest.mock('expo-native-wechat', () => mockWechat)

const PASSWORD_LOGIN = '/api/v1/auth/family-password-login'

const button = (name: string) => screen.getByRole('button', { name })
const type = (label: string, text: string) =>
  fireEvent.changeText(screen.getByLabelText(label), text)

/** The app with a login page on top. */
async function openLogin(path = '/family-login', start = path) {
  const backend = await renderApp(start)
  if (start !== path) await act(async () => router.push(path))
  // A test system ticks by itself once it has listed what to agree to.
  await waitFor(() => expect(screen.getByRole('checkbox', { hidden: true })).toBeChecked())
  const lastCode = () => /\d{6}/.exec(backend.levers.smsOutbox().at(-1)?.text ?? '')?.[0] ?? ''
  return { backend, lastCode }
}

function logInByPassword(phone: string, password: string) {
  type('手机号', phone)
  fireEvent.press(button('切换到账号密码登录'))
  type('密码', password)
  fireEvent.press(button('提交密码登录'))
}

test('a new number logs in by code, signs what it agreed to and is remembered', async () => {
  const { backend, lastCode } = await openLogin('/family-login', '/')
  expect(button('获取验证码')).toBeDisabled()
  type('手机号', '13912345678')
  fireEvent.press(button('获取验证码'))
  await passCaptcha(backend)
  await screen.findByText('验证码已发送，请注意查收短信')
  expect(button('重新获取（60s）')).toBeDisabled()

  type('请输入6位验证码', lastCode().slice(1))
  expect(button('提交验证码登录')).toBeDisabled()
  type('请输入6位验证码', lastCode())
  // One signature that fails keeps nobody from the others, nor from the app.
  backend.levers.planFault({ path: '/api/v1/agreements/sign', status: 400 })
  fireEvent.press(button('提交验证码登录'))
  await waitFor(() => expect(screen).toHavePathname('/'))

  // The login page is gone: no way leads back to it.
  expect(router.canGoBack()).toBe(false)
  expect(backend.levers.records('agreement_signatures')).toMatchObject([{ agreementId: 2 }])
  expect(await AsyncStorage.getItem('family:lastPhone')).toBe('13912345678')
  expect(await AsyncStorage.getItem('family:agreementVersions')).toBe('{"1":"1.0","2":"1.0"}')
})

test('a password goes out without blanks around it, to the endpoint of its role', async () => {
  await AsyncStorage.setItem('qinghecare:last_phone', '13800000101')
  await openLogin('/caregiver-quick-login')
  await screen.findByDisplayValue('13800000101')
  logInByPassword('13800000101', ' Qinghe2026 ')
  await waitFor(async () => expect((await readAuthByRole('caregiver'))?.token).toBeTruthy())
})

test('whoever goes back during the login is not taken elsewhere', async () => {
  const { backend } = await openLogin('/family-login', '/about')
  backend.levers.planFault({ path: '/api/v1/agreements/sign', delay: 200 })
  logInByPassword('13800000001', 'Qinghe2026')
  await waitFor(async () => expect((await readAuthByRole('family'))?.token).toBeTruthy())
  fireEvent.press(button('返回'))
  await waitFor(() => expect(screen).toHavePathname('/about'))
  await waitFor(async () => expect(await AsyncStorage.getItem('family:lastPhone')).toBeTruthy())
  await act(async () => {})
  expect(screen).toHavePathname('/about')
})

test.each([
  [{ status: 400, body: { error: '账号或密码不正确' } }, '账号或密码不正确'],
  [{ status: 200, body: { profile: {} } }, '登录失败'],
  [{ status: 403, body: { code: 'ACCOUNT_DELETED', error: '该账号已注销' } }, '该账号已注销'],
])('refused by %j', async (answer, text) => {
  const { backend } = await openLogin()
  backend.levers.planFault({ path: PASSWORD_LOGIN, ...answer })
  logInByPassword('13800000001', 'x')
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
  fireEvent.press(button('提交验证码登录'))

  await screen.findByText(/^该账号已提交注销，冷静期至 \d{4}-\d\d-\d\d \d\d:\d\d。验证/)
  const dialog = within(screen.getByLabelText('恢复账号'))
  // The countdown is the one of the form below.
  expect(dialog.getByText(/^\d+s$/)).toBeOnTheScreen()
  fireEvent.press(dialog.getByText('确认恢复并登录'))
  await screen.findByText('请输入6位验证码')

  fireEvent.changeText(dialog.getByLabelText('短信验证码'), lastCode())
  fireEvent.press(dialog.getByText('确认恢复并登录'))
  await waitFor(() => expect(screen).toHavePathname('/'))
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
  fireEvent.press(screen.getByRole('checkbox'))
  fireEvent.press(button('微信登录'))
  await screen.findByText('请先阅读并同意用户服务协议')
  expect(mockWechat.sendAuthRequest).not.toHaveBeenCalled()

  fireEvent.press(screen.getByRole('checkbox'))
  fireEvent.press(button('微信登录'))
  expect(button('支付宝登录')).toBeDisabled()
  await screen.findByText('登录成功')
  expect(screen).toHavePathname('/')
  expect(backend.levers.records('agreement_signatures')).toEqual([])
})
