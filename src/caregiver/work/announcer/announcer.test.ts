import { createBackend } from '@backend/backend'
import { players, spoken } from '@test/phone'
import { waitFor } from '@testing-library/react-native'
import { AppState } from 'react-native'
import { markAuthHydrated, setAuthToken } from '@/core/api/api'
import { pause } from '@/device/sound/voice-player'
import type { CaregiverOrder } from '../caregiver-order'
import {
  feedAssignedOrders,
  feedAvailableOrders,
  resetAnnouncerForUser,
  speakNewOrderText,
} from './announcer'
import { setVoiceSetting } from './voice-setting'

const TTS = '/api/v1/caregiver/tts'
const order = (id: unknown, more = {}) => ({ id, ...more }) as CaregiverOrder
const log = jest.spyOn(console, 'log').mockImplementation()
const logged = (...words: string[]) =>
  waitFor(() => expect(log).toHaveBeenLastCalledWith('[新单播报]', ...words))
/** The backend of the tests has no voice. */
const announced = (text: string) => logged('TTS 不可用，已降级本地语音播报:', text)

let backend: ReturnType<typeof createBackend>
/** The texts that the backend was asked to say. */
let asked: string[]

beforeEach(async () => {
  backend = createBackend()
  asked = []
  globalThis.fetch = (input, init) => {
    asked.push(JSON.parse(String(init?.body)).text)
    return backend.fetch(new Request(input, init))
  }
  const { token } = backend.levers.signIn({ role: 'caregiver', phone: '13800000101' })
  setAuthToken(token)
  markAuthHydrated()
  resetAnnouncerForUser(token)
  AppState.currentState = 'active'
  await setVoiceSetting(true)
  pause()
  log.mockClear()
})

const BATH = { items_snapshot: [{ name: '助浴' }, { name: '理发' }] }

test.each([
  [
    '您有一笔新订单，助浴，锦江区，请及时查看',
    [order(2, { ...BATH, address_snapshot: { city: '成都市', district: '锦江区' } })],
  ],
  [
    '您有一笔新订单，助浴，成都市，请及时查看',
    [order(2, { ...BATH, address_snapshot: { city: '成都市' } })],
  ],
  ['您有一笔新订单，养老服务，请及时查看', [order(2), order('3')]],
  ['您有 2 笔新订单，请及时查看', [order(2), order(3), order(3)]],
])('only what comes after the first batch is announced: %s', async (text, fresh) => {
  feedAvailableOrders([order(1)])
  feedAvailableOrders(undefined)
  feedAvailableOrders([order(1), ...fresh])
  await announced(text)
  expect([asked, spoken]).toEqual([[text], [text]])
})

test('what came while it had to be silent is not announced later', async () => {
  feedAvailableOrders([])
  await setVoiceSetting(false)
  feedAvailableOrders([order(1)])
  await logged('发现 1 笔新订单，「新订单语音播报」开关已关闭，跳过播报')
  await setVoiceSetting(true)
  AppState.currentState = 'background'
  feedAvailableOrders([order(1), order(2)])
  await logged('发现 1 笔新订单，App 非前台，跳过播报')
  AppState.currentState = 'active'
  feedAvailableOrders([order(1), order(2), order(3, BATH)])
  await announced('您有一笔新订单，助浴，请及时查看')
})

test('an assignment is told once, also one that came before the login or in the background', async () => {
  AppState.currentState = 'background'
  feedAssignedOrders([order(1, BATH)])
  AppState.currentState = 'active'
  feedAssignedOrders([order(1, BATH)])
  await announced('平台为您指派了一笔订单，助浴，请尽快确认接单')
  feedAssignedOrders([order(1, BATH)])
  feedAssignedOrders([])
  feedAssignedOrders([order(1), order(2)])
  await announced('平台为您指派了 2 笔订单，请尽快确认接单')
  expect(asked).toHaveLength(2)
})

test('another login begins in silence and has met no order; the same one goes on', async () => {
  feedAvailableOrders([order(1)])
  resetAnnouncerForUser('other')
  feedAvailableOrders([order(2), order(3)])
  resetAnnouncerForUser('other')
  feedAvailableOrders([order(1, BATH), order(2)])
  await announced('您有一笔新订单，助浴，请及时查看')
  expect(asked).toHaveLength(1)
})

test.each([
  { status: 400 },
  { status: 200, body: {} },
  { status: 200, body: { audioUri: 'http://localhost/broken' } },
])('the phone says it itself after %j', async (fault) => {
  backend.levers.planFault({ path: TTS, ...fault })
  await speakNewOrderText('新订单')
  expect(spoken).toEqual(['新订单'])
})

test('the backend’s voice comes before the phone’s', async () => {
  const body = { audioUri: 'http://localhost/voice.wav' }
  backend.levers.planFault({ path: TTS, status: 200, body })
  await speakNewOrderText('新订单')
  expect([spoken, players.length]).toEqual([[], 1])
})

test('while one text is being prepared only a forced one is taken', async () => {
  await Promise.all([
    speakNewOrderText('一'),
    speakNewOrderText('二'),
    speakNewOrderText('三', { force: true }),
  ])
  await speakNewOrderText('四')
  expect([asked, spoken]).toEqual([
    ['一', '三', '四'],
    ['三', '四'],
  ])
})
