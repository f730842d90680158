import { clientOf } from '@backend/client'
import { pass, retry } from '@test/gestures'
import { spoken } from '@test/phone'
import { renderApp } from '@test/render-app'
import { fireEvent, screen, waitFor } from '@testing-library/react-native'
import { AppState } from 'react-native'
import { localStore } from '@/core/storage/local-store'
import { pause } from '@/device/sound/voice-player'
import { setVoiceSetting } from '../announcer/voice-setting'

process.env.EXPO_PUBLIC_APP_FLAVOR = 'caregiver'

const PATH = '/caregiver/notifications'
const SETTINGS = '/api/v1/caregiver/notification-settings'
const login = { role: 'caregiver', phone: '13800000101' } as const
jest.spyOn(console, 'log').mockImplementation()
const voice = () => screen.getByLabelText('新订单语音播报')

beforeEach(pause)

test('a guest is sent to the login', async () => {
  await renderApp(PATH)
  await waitFor(() => expect(screen).toHavePathname('/caregiver-login'))
})

test('she reads what a family said of her, and her notices count as read', async () => {
  const backend = await renderApp(PATH, { login })
  await screen.findByText('您收到一条 5 星评价')
  screen.getByText(/服务专业 · 准时上门\s“王姐全程推着轮椅/)
  await waitFor(async () => {
    const { body } = await clientOf(backend, login)('GET', `/api/v1${PATH}`)
    expect(body).not.toContainEqual(expect.objectContaining({ read: false }))
  })
})

test('no notices are not the same as none that could be read', async () => {
  await renderApp(PATH, {
    login: { ...login, phone: '13800000102' },
    before: ({ levers }) => levers.planFault({ path: `/api/v1${PATH}`, status: 502, times: 2 }),
  })
  await screen.findByText('消息加载失败，请稍后重试')
  await retry()
  await screen.findByText('暂无通知')
})

test('the switch holds without the backend, and the sample plays although it is off', async () => {
  await setVoiceSetting(true)
  const backend = await renderApp(PATH, { login })
  await screen.findByText('试听')
  backend.levers.planFault({ path: SETTINGS, method: 'PUT', status: 400 })
  fireEvent(voice(), 'valueChange', false)
  expect(voice()).toHaveProp('value', false)
  fireEvent.press(screen.getByText('试听'))
  await waitFor(() => expect(spoken).toEqual(['您有一笔新订单，居家照护，请及时查看']))
  expect(await localStore.get('cg_new_order_voice')).toBe('0')

  fireEvent(voice(), 'valueChange', true)
  await waitFor(() =>
    expect(backend.levers.records('caregiver_notification_settings')).toMatchObject([
      { newOrderVoice: true },
    ]),
  )
})

test.each([
  ['decides on a new device', false],
  ['does not overrule the device', true],
])("the account's choice %s", async (_, isStored) => {
  await setVoiceSetting(true)
  if (!isStored) await localStore.remove('cg_new_order_voice')
  await renderApp(PATH, {
    login,
    before: ({ levers }) =>
      levers.planFault({ path: SETTINGS, status: 200, body: { newOrderVoice: false } }),
  })
  await screen.findByText('您收到一条 5 星评价')
  await waitFor(() => expect(voice()).toHaveProp('value', isStored))
})

test('a new order is announced on any screen, but only to who is online', async () => {
  const poll = () => pass(20_000)
  AppState.currentState = 'active'
  await setVoiceSetting(true)
  const { levers } = await renderApp(PATH, { login })
  await screen.findByText('试听')
  levers.setCaregiver({ ...login, isOnline: true })
  await poll()
  spoken.length = 0

  levers.setCaregiver({ ...login, isOnline: false })
  levers.playOrder({ id: 6, move: 'pay' })
  await poll()
  expect(spoken).toEqual([])
  levers.setCaregiver({ ...login, isOnline: true })
  await poll()
  const text = expect.stringMatching(/^您有一笔新订单，.+区，请及时查看$/)
  await waitFor(() => expect(spoken).toEqual([text]))
})
