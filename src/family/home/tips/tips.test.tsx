import { accounts } from '@backend/core/auth'
import { renderApp } from '@test/render-app'
import { act, fireEvent, renderHook, screen, waitFor } from '@testing-library/react-native'
import { setAuthToken } from '@/core/api/api'
import { queryClient } from '@/core/query/query-client'
import { useDismissal } from '@/domain/home/tips/use-dismissal'

const family = { role: 'family', phone: '13800000002' } as const
const ANNOUNCEMENTS = '/api/v1/announcements'

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms))

beforeEach(() => {
  queryClient.clear()
  setAuthToken(null)
})

test('somebody without a name is asked for one, and whoever has no phone to bind one', async () => {
  const backend = await renderApp('/', {
    login: family,
    before: ({ transact }) =>
      transact((db) => {
        const { id } = db(accounts).find(family)!
        db(accounts).update(id, { phone: undefined, profile: {} })
      }),
  })
  expect(await screen.findByText('昵称待完善 · 点击设置')).toBeTruthy()
  expect(await screen.findByText(/^为方便.*建议完善昵称、绑定手机号与实名信息。$/)).toBeTruthy()
  fireEvent.press(screen.getByText('保存'))
  expect(await screen.findByText('请填写昵称')).toBeTruthy()
  fireEvent.press(screen.getByText('OK'))

  fireEvent.changeText(screen.getByPlaceholderText('30 字以内'), ' 小周 ')
  const refusal = {
    path: '/api/v1/family/basic-profile',
    status: 400,
    body: { error: '昵称不可用' },
  }
  backend.levers.planFault(refusal)
  fireEvent.press(screen.getByText('保存'))
  expect(await screen.findByText('昵称不可用')).toBeTruthy()
  fireEvent.press(screen.getByText('OK'))
  fireEvent.press(screen.getByText('保存'))
  expect(await screen.findByText('你好，小周')).toBeTruthy()
  expect(screen.queryByText('完善个人资料')).toBeNull()

  expect(await screen.findByText('绑定手机号，保障账号安全')).toBeTruthy()
  fireEvent.press(screen.getByText('以后再说'))
  await waitFor(() => expect(screen.queryByText('绑定手机号，保障账号安全')).toBeNull())
})

test('news follow each other; only those that lead into the app open there', async () => {
  const news = [
    { text: '一', linkType: 'page', linkValue: '//example.com' },
    { text: '二', linkType: 'page', linkValue: '/family/article?id=3' },
  ]
  const backend = await renderApp('/', {
    before: ({ levers }) => {
      levers.planFault({
        path: ANNOUNCEMENTS,
        status: 200,
        body: { announcements: news },
        times: 9,
      })
    },
  })
  fireEvent.press(await screen.findByText('一'))
  expect(screen).toHavePathname('/')
  await pass(3000)
  fireEvent.press(screen.getByText('二'))
  await waitFor(() => expect(screen).toHavePathname('/family/article'))

  backend.levers.clearFaults()
  backend.levers.planFault({ path: ANNOUNCEMENTS, status: 200, body: {}, times: 9 })
  await pass(3000)
  expect(await screen.findByText('欢迎使用晴禾乐居', { hidden: true })).toBeTruthy()
})

test('a tip that was closed comes back with the next UTC day', async () => {
  jest.useFakeTimers({ now: new Date('2026-05-19T23:30:00Z') })
  const open = async () => {
    const { result, unmount } = renderHook(() => useDismissal('tip_v1'))
    expect(result.current.isOpen).toBe(false)
    await pass(1)
    return { tip: result, unmount }
  }
  const first = await open()
  expect(first.tip.current.isOpen).toBe(true)
  act(() => first.tip.current.dismiss())
  expect(first.tip.current.isOpen).toBe(false)
  first.unmount()

  expect((await open()).tip.current.isOpen).toBe(false)
  jest.setSystemTime(new Date('2026-05-20T00:00:00Z'))
  expect((await open()).tip.current.isOpen).toBe(true)
})
