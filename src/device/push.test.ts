import { markAuthHydrated, setAuthToken } from '@/core/api/api'
import { getDeviceId } from './device-id'
import {
  dispatchNotificationPress,
  getCurrentPushRole,
  parseNotificationRoute,
  registerPush,
  startPushListening,
  unregisterPush,
} from './push'

const fetch = jest.fn()
const answer = (status: number, json: object) => ({
  status,
  headers: { get: () => 'application/json' },
  text: async () => JSON.stringify(json),
})

beforeAll(() => {
  globalThis.fetch = fetch
  markAuthHydrated()
  setAuthToken('SESSION')
})

test('a device registers with the session and leaves with the login that is closed', async () => {
  const id = await getDeviceId()
  fetch.mockImplementation(async () => answer(200, {}))
  expect(await registerPush('family')).toEqual({ ok: true })
  const [url, init] = fetch.mock.lastCall
  expect(url).toMatch(/\/api\/v1\/push\/register$/)
  expect(init.headers.Authorization).toBe('Bearer SESSION')
  expect(JSON.parse(init.body)).toEqual({
    device_id: id,
    token: `pending:${id}`,
    platform: 'android',
  })

  fetch.mockImplementation(async () => answer(400, { error: '设备未登记' }))
  expect(await unregisterPush('CLOSED')).toEqual({ ok: false, message: '设备未登记' })
  expect(getCurrentPushRole()).toBe('family')

  fetch.mockImplementation(async () => answer(200, {}))
  expect(await unregisterPush('CLOSED')).toEqual({ ok: true })
  expect(getCurrentPushRole()).toBeNull()
  expect(fetch.mock.lastCall[1].headers.Authorization).toBe('Bearer CLOSED')
})

test.each([
  ['', '', 'key_missing'],
  ['1500000001', '', 'key_missing'],
  ['1500000001', 'ABCDEF123456', 'native_unavailable'],
])('vendor settings %j and %j: %s', async (accessId, accessKey, reason) => {
  process.env.EXPO_PUBLIC_CAREGIVER_TPNS_ACCESS_ID = accessId
  process.env.EXPO_PUBLIC_CAREGIVER_TPNS_ACCESS_KEY = accessKey
  let push!: typeof import('./push')
  jest.isolateModules(() => {
    push = require('./push')
  })
  expect(await push.initPush('caregiver')).toMatchObject({ ok: false, reason })
})

test.each([
  ['family', 'order', 42, { pathname: '/family/order-detail', params: { id: '42' } }],
  ['family', 'service', 'abc', { pathname: '/orders', params: {} }],
  ['family', 'news', 42, { pathname: '/notifications', params: {} }],
  ['caregiver', 'order', 42, { pathname: '/caregiver/orders', params: {} }],
  ['caregiver', 'service', '42', { pathname: '/caregiver/order-execute', params: { id: '42' } }],
  ['caregiver', 'service', undefined, { pathname: '/caregiver/orders', params: {} }],
  ['caregiver', 'news', 42, { pathname: '/caregiver/notifications', params: {} }],
  ['admin', 'order', 42, null],
  ['family', '', 42, null],
])('a tapped notification for %s: %s %s', (role, type, target_id, route) => {
  expect(parseNotificationRoute({ role, type, target_id })).toEqual(route)
})

test('a press reaches the listener in place', () => {
  const first = jest.fn()
  const second = jest.fn()
  const removeFirst = startPushListening(first)
  const removeSecond = startPushListening(second)
  removeFirst()
  dispatchNotificationPress({ type: 'order' })
  second.mockImplementation(() => {
    throw new Error('screen')
  })
  dispatchNotificationPress({ type: 'order' })
  removeSecond()
  dispatchNotificationPress({ type: 'order' })
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 2])
})
