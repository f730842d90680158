import type { SearchAnswer } from '@/family/search/search-result'
import { clientOf } from '../client'
import { accounts } from '../core/auth'
import {
  createOrderWorld,
  WAITING_FOR_CAREGIVER,
  WAITING_FOR_VISIT,
} from '../orders/order-test-world'

const WANG = { role: 'caregiver', phone: '13800000101' } as const
const PLATFORM = '/api/v1/admin/config/platform'

function createWorld() {
  const world = createOrderWorld()
  const hq = clientOf(world.backend, { username: 'hq' })
  const put = (key: string, value: unknown) =>
    hq('PUT', '/api/v1/admin/configs', { body: { key, value } })
  const set = async (key: string, value: unknown) =>
    expect((await put(key, value)).status).toBe(200)
  const setHours = (serviceHours: string) =>
    hq('PUT', PLATFORM, { body: { name: '晴禾', logo: '', serviceHours } })
  return { ...world, hq, put, set, setHours, wang: clientOf(world.backend, WANG) }
}

test('only administrators write the switches and read the statistics, and no key takes any value', async () => {
  const { backend, put } = createWorld()
  const ops = clientOf(backend, { username: 'hq-ops' })
  const acting = clientOf(backend, { username: 'hq', inCity: 1 })
  const { configs } = (await ops('GET', '/api/v1/admin/configs')).body
  for (const key of [
    'site_filing',
    'social_login',
    'notification_policy',
    'face_verify_trust_client',
    'outbound_call',
    'travel_fee_enabled',
    'medical_service_enabled',
    'cert_exempt_whitelist',
    'search_hot_words',
    'search_synonyms',
    'search_weights',
    'search_blocked_words',
  ]) {
    const sent = { body: { key, value: configs[key] } }
    const answers = [
      await ops('PUT', '/api/v1/admin/configs', sent),
      await acting('PUT', '/api/v1/admin/configs', sent),
      await put(key, configs[key]),
      await put(key, null),
      await put(key, [' ']),
    ]
    expect([key, ...answers.map(({ status }) => status)]).toEqual([
      key,
      403,
      // Of these, only the search is tuned from inside a city too.
      key.startsWith('search') ? 200 : 403,
      200,
      400,
      400,
    ])
  }
  expect((await ops('PUT', PLATFORM, { body: {} })).status).toBe(403)
  expect((await ops('GET', '/api/v1/admin/search/stats')).status).toBe(403)
})

test('a hidden filing leaves the agreements too', async () => {
  const { ask, set } = createWorld()
  for (const [show, icp] of [
    [true, '备1'],
    [false, undefined],
  ]) {
    await set('site_filing', { show, text: '备1' })
    expect((await ask('GET', '/api/v1/catalog/agreements')).body.icp).toBe(icp)
  }
})

test('the push defaults hold for whoever has not chosen', async () => {
  const { ask, wang, set } = createWorld()
  const family = '/api/v1/family/notification-settings'
  await ask('PUT', family, { body: { systemPush: true } })
  await set('notification_policy', { systemPushDefault: false, announcementPushDefault: false })
  expect((await ask('GET', family)).body).toMatchObject({
    systemPush: true,
    announcementPush: false,
  })
  expect((await wang('GET', '/api/v1/caregiver/notification-settings')).body.systemPush).toBe(false)
})

test('a pass without a nonce is taken only while phones are trusted, and never in production', async () => {
  const { wang, set } = createWorld()
  const body = { trigger: 'register', result: 'passed' }
  const report = async () => (await wang('POST', '/api/v1/face/verify-result', { body })).status
  expect(await report()).toBe(400)
  await set('face_verify_trust_client', true)
  expect(await report()).toBe(200)
  const env = jest.replaceProperty(process, 'env', { ...process.env, BACKEND_ENV: 'prod' })
  expect(await report().finally(() => env.restore())).toBe(400)
})

test('without outbound calls the line is not open', async () => {
  const { ask, set } = createWorld()
  await set('outbound_call', { enabled: false })
  expect((await ask('GET', '/api/v1/call/privacy/status')).body.enabled).toBe(false)
  const body = { orderId: WAITING_FOR_VISIT, initiator: 'family' }
  expect((await ask('POST', '/api/v1/call/privacy/dial', { body })).body.code).toBe('LINE_OFF')
})

test('the whitelist waives papers, and no other gate', async () => {
  const { backend, wang, read, set } = createWorld()
  const { phone } = WANG
  const { id } = (await read(WAITING_FOR_CAREGIVER)).items_snapshot[0]
  backend.levers.changeRecord({
    name: 'catalog_items',
    id,
    changes: { cert_types: ['护士执业证'] },
  })
  backend.levers.setCaregiver({ phone, isOnline: true, workerTypes: ['月嫂'], faceDue: true })
  const accept = () => wang('POST', `/api/v1/caregiver/orders/${WAITING_FOR_CAREGIVER}/accept`)
  expect((await accept()).body.code).toBe('QUALIFICATION_MISSING')

  await set('cert_exempt_whitelist', [backend.transact((db) => db(accounts).find(WANG)!.id)])
  expect((await accept()).body.code).toBe('FACE_GATE_REQUIRED')
  backend.levers.setCaregiver({ phone, faceDue: false })
  const { body: hall } = await wang('GET', '/api/v1/caregiver/hall')
  expect(hall.qualification.readyToWork).toBe(true)
  expect((await accept()).status).toBe(200)
})

test('visits begin within the service hours', async () => {
  const { ask, act, read, setHours } = createWorld()
  for (const hours of ['', '8:00-20:00', '20:00-08:00', '08:00-24:30']) {
    expect([hours, (await setHours(hours)).body.code]).toEqual([hours, 'BAD_HOURS'])
  }
  await setHours('09:00-18:00')
  const { id } = (await read(WAITING_FOR_CAREGIVER)).items_snapshot[0]
  const booking = {
    itemIds: [id],
    elderIds: [1],
    addressId: 1,
    agreedAgreement: true,
    caregiverCount: 1,
    elderCondition: '良好',
  }
  const book = async (scheduledDate: string, scheduledTime: string) =>
    (await ask('POST', '/api/v1/orders', { body: { ...booking, scheduledDate, scheduledTime } }))
      .body.code
  const move = async (scheduledTime: string) =>
    (await act(WAITING_FOR_VISIT, 'reschedule', { scheduledDate: '2026-05-03', scheduledTime }))
      .body.code

  expect([await book('2026-05-02', '08:00'), await move('18:00')]).toEqual([
    'OUTSIDE_HOURS',
    'OUTSIDE_HOURS',
  ])
  expect([await book('2026-05-02', '09:00'), await move('17:00')]).toEqual([undefined, undefined])
  // It is 09:30: "at once" is judged by the clock.
  expect(await book('2026-05-01', '08:00')).toBeUndefined()
})

test('the weights order a tier, and lift nothing above it', async () => {
  const { backend, ask, set, read } = createWorld()
  const found = async (weights: { hot: number; sales: number }) => {
    await set('search_weights', weights)
    const { groups }: SearchAnswer = (await ask('GET', '/api/v1/search?keyword=xyz')).body
    return groups[0]!.items.map(({ name }) => name)
  }
  const name = 'catalog_items'
  const sold = (await read(WAITING_FOR_CAREGIVER)).items_snapshot[0].id
  const [hot, exact] = ['吸痰护理', '喂食喂水'].map(
    (wanted) =>
      (backend.levers.records(name) as { id: number; name?: string }[]).find(
        (one) => one.name === wanted,
      )!.id,
  )
  backend.levers.changeRecord({ name, id: sold, changes: { name: 'xyz sold', is_hot: false } })
  backend.levers.changeRecord({ name, id: hot!, changes: { name: 'xyz hot', is_hot: true } })
  backend.levers.changeRecord({ name, id: exact!, changes: { name: 'xyz', is_hot: false } })
  expect(await found({ hot: 100, sales: 10 })).toEqual(['xyz', 'xyz hot', 'xyz sold'])
  expect(await found({ hot: 1, sales: 100 })).toEqual(['xyz', 'xyz sold', 'xyz hot'])
})
