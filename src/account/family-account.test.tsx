import {
  answer,
  arriveAt,
  failRead,
  press,
  pressText,
  pressTwice,
  retry,
  see,
  seeFailure,
  switchTo,
  textIn,
  told,
  type,
} from '@test/gestures'
import { renderApp } from '@test/render-app'
import { act, screen, waitFor } from 'expo-router/testing-library'
import { dismissActiveDialog, showAlert } from '@/core/dialogs/dialog-bus'
import { readAuthByRole } from '@/core/logins/saved-logins'

const verified = { role: 'family', phone: '13800000001' } as const
const unverified = { role: 'family', phone: '13800000002' } as const
const PUSH = '/api/v1/family/notification-settings'

const token = async () => (await readAuthByRole('family'))?.token
const isOn = (name: string) => screen.getByRole('switch', { name }).props.value

describe('security', () => {
  test("without the phone's status the login's number stands in, and the rows lead on", async () => {
    await renderApp('/family/security', {
      login: unverified,
      before: (backend) => failRead(backend, '/api/v1/auth/phone-status'),
    })
    await see('138****0002')
    await pressText('更换手机号')
    await arriveAt('/family/change-phone')
    await press('返回')
    await pressText('未认证 · 去认证')
    await arriveAt('/family/verify')
  })

  test('a new password is checked in order, kept when refused, and sent once', async () => {
    await renderApp('/family/security', { login: verified })
    await see('已认证')
    for (const [old, next, repeated, refusal] of [
      ['', 'Chunfeng88', 'Chunfeng88', '请填写完整'],
      ['wrong', '12345', '54321', '新密码至少 6 位'],
      ['wrong', '123456', '123456 ', '两次输入的新密码不一致'],
      ['wrong', 'Chunfeng88', 'Chunfeng88', '旧密码不正确'],
    ] as const) {
      type('旧密码', old)
      type('新密码', next)
      type('确认新密码', repeated)
      await press('保存修改')
      await see(refusal)
    }
    const sent = jest.spyOn(globalThis, 'fetch')
    type('旧密码', 'Qinghe2026')
    await pressTwice('保存修改')
    await see('密码修改成功')
    expect(sent.mock.calls.filter(([url]) => `${url}`.endsWith('change-password'))).toHaveLength(1)
    expect(['旧密码', '新密码', '确认新密码'].map(textIn)).toEqual(['', '', ''])
  })
})

describe('settings', () => {
  test('an unread profile does not pass for an unverified one', async () => {
    await renderApp('/family/settings', {
      login: verified,
      before: (backend) => failRead(backend, '/api/v1/family/me'),
    })
    await seeFailure()
    expect(screen.queryByText('未认证')).toBeNull()
    await retry()
    await see('已完成实名认证')
  })

  test('a push switch is shown once read, saved by itself, and goes back when refused', async () => {
    const { levers } = await renderApp('/family/settings', {
      login: verified,
      before: (backend) => failRead(backend, PUSH),
    })
    await seeFailure()
    expect(screen.queryByText('公告推送')).toBeNull()
    await retry()
    await switchTo('公告推送', false)
    levers.planFault({ path: PUSH, method: 'PUT', status: 400, delay: 200 })
    await switchTo('系统消息推送', false)
    await waitFor(() => expect(isOn('系统消息推送')).toBe(false))
    await waitFor(() => expect(isOn('系统消息推送')).toBe(true))
    expect(isOn('公告推送')).toBe(false)
    expect(levers.records('caregiver_notification_settings')).toEqual([
      { id: expect.any(Number), announcementPush: false },
    ])
  })

  test('a policy that is unread or unpublished says so', async () => {
    const backend = await renderApp('/family/settings', { login: verified })
    const path = '/api/v1/agreements/policy'
    await see('已完成实名认证')
    failRead(backend, path)
    await press(/^隐私政策/)
    await told('打开失败')
    backend.levers.planFault({ path, status: 200, body: { list: [] } })
    await press(/^隐私政策/)
    await told('协议尚未发布')
  })

  test('a guest is asked to log in', async () => {
    await renderApp('/family/settings')
    await pressText('注销账号')
    await told('登录后即可注销账号')
    await switchTo('自动定位', false)
    await told('登录后可使用定位服务')
    expect(isOn('自动定位')).toBe(true)
  })

  test('a refused deactivation keeps the login, and a logout ends it', async () => {
    await renderApp('/family/settings', { login: verified })
    await see('已完成实名认证')
    await pressText('注销账号')
    await answer('确认注销')
    await see('注销失败')
    await told(/未完成的订单/)
    expect(await token()).toBeTruthy()
    await press('退出登录')
    await answer('确认退出')
    await arriveAt('/family-login')
    expect(await token()).toBeFalsy()
  })

  test.each([
    ['closed', () => told('已提交注销')],
    ['replaced', () => act(async () => void showAlert('新消息'))],
  ])('a deactivated account is logged out once the notice is %s', async (_, end) => {
    await renderApp('/family/settings', { login: unverified })
    await see('未认证')
    await pressText('注销账号')
    await answer('确认注销')
    await see('已提交注销')
    expect(await token()).toBeTruthy()
    await end()
    await waitFor(async () => expect(await token()).toBeFalsy())
    act(() => void dismissActiveDialog())
    await see('认证信息加载中…')
    await arriveAt('/family/settings')
  })
})
