import { createBackend } from '@backend/backend'
import { placePhone } from '@test/phone-position'
import { markAuthHydrated, setAuthToken } from '@/core/api/api'
import type { AppRole } from '@/core/logins/saved-logins'
import {
  fetchCurrentCity,
  fetchPlatformCities,
  formatDistance,
  getCurrentPositionEx,
  haversineKm,
  reportAuthLocation,
  reportCaregiverLocation,
  reportFamilyLocation,
  reverseGeocode,
} from './location-api'

/** A place in 青羊区, 成都市. */
const CHENGDU = { latitude: 30.667123456, longitude: 104.055, accuracy: 20 }
const PHONES = { family: '13800000001', caregiver: '13800000101' }

let backend: ReturnType<typeof createBackend>
let sent: { path: string; body: Record<string, unknown> }[]
/** The paths that fail. */
let down: string[]

beforeEach(() => {
  backend = createBackend({ levers: true })
  sent = []
  down = []
  markAuthHydrated()
  globalThis.fetch = async (input, init) => {
    const path = new URL(String(input)).pathname.replace('/api/v1', '')
    if (down.includes(path)) return new Response('{}', { status: 400 })
    const answer = await backend.fetch(new Request(input, init))
    if (answer.ok && init?.body) sent.push({ path, body: JSON.parse(String(init.body)) })
    return answer
  }
})

const signIn = (role: AppRole) =>
  setAuthToken(backend.levers.signIn({ role, phone: PHONES[role] }).token)

test('a caregiver is reported where the server sees them', async () => {
  signIn('caregiver')
  const ownPoint = { latitude: CHENGDU.latitude, longitude: CHENGDU.longitude }
  expect(await reportCaregiverLocation({ ...ownPoint, accuracy: 35 })).toBe(true)
  // A point without its accuracy does not count, and there is no other.
  expect(await reportCaregiverLocation(ownPoint)).toBe(true)
  placePhone(CHENGDU)
  expect(await reportCaregiverLocation()).toBe(true)
  const { point, city_id } = await fetchCurrentCity(CHENGDU)
  expect(sent.map(({ body }) => body)).toEqual([
    expect.objectContaining({ ...point, city_id, accuracy: 35, source: 'unknown' }),
    expect.objectContaining({ city_id: 1, area_id: null, accuracy: null, source: 'ip' }),
    expect.objectContaining({ city_id, accuracy: 20, source: 'unknown' }),
  ])

  down = ['/location/current-city']
  expect(await reportCaregiverLocation()).toBe(false)
  expect(sent).toHaveLength(3)
})

test('a family member without a position is not reported', async () => {
  signIn('family')
  expect(await reportFamilyLocation()).toBe(false)
  expect(sent).toEqual([])
  placePhone({ ...CHENGDU, accuracy: null })
  expect(await reportFamilyLocation()).toBe(true)
  expect(sent).toEqual([
    {
      path: '/family/location',
      body: {
        lat: expect.closeTo(30.667123, 5),
        lng: expect.closeTo(104.055, 5),
        accuracy: null,
        city: null,
        source: 'unknown',
      },
    },
  ])
})

test('a login is reported with its place, or with what hides it', async () => {
  signIn('family')
  const report = async () => {
    expect(await reportAuthLocation('login')).toBe(true)
    return sent.at(-1)?.body
  }
  const noPlace = { lat: null, lng: null, city: null, detail: null, source: 'gps' }
  expect(await report()).toMatchObject({ ...noPlace, failReason: '用户拒绝定位授权' })
  placePhone('off')
  expect(await report()).toMatchObject({ ...noPlace, failReason: 'unavailable' })
  placePhone(CHENGDU)
  const found = await report()
  expect(found).toMatchObject({ scene: 'login', city: '成都市', accuracy: 20, source: 'gps' })
  expect(found).not.toHaveProperty('failReason')
  expect(found?.detail).toBe(await reverseGeocode(CHENGDU.latitude, CHENGDU.longitude))
  down = ['/location/reverse-geocode']
  expect(await report()).toMatchObject({ city: null, detail: null, accuracy: 20 })
})

test('callers get a position with its quality, or the reason alone', async () => {
  expect(await getCurrentPositionEx()).toEqual({ status: 'denied' })
  placePhone({ ...CHENGDU, accuracy: 45 })
  expect(await getCurrentPositionEx({ maxAcceptableAccuracy: 40 })).toEqual({
    status: 'ok',
    coords: expect.objectContaining({ accuracy: expect.closeTo(45) }),
    source: 'unknown',
    bestAccuracy: 45,
    samples: 1,
    lowAccuracy: true,
  })
})

test('an answer that is no city, or no list of cities, fails', async () => {
  globalThis.fetch = async () => new Response('<html>Welcome to our Wi-Fi</html>')
  await expect(fetchCurrentCity()).rejects.toThrow()
  await expect(fetchPlatformCities()).rejects.toThrow()
})

test('distances are measured and written', () => {
  expect(haversineKm('30.67', 104.06, 30.57, '104.06')).toBeCloseTo(11.12, 2)
  expect([null, '', undefined, 'x'].map((lat) => haversineKm(lat, 104, 30, 104))).toEqual([
    null,
    null,
    null,
    null,
  ])
  expect([-5, Number.NaN, 0, 999.6, 1000, 12_345].map(formatDistance)).toEqual([
    '--',
    '--',
    '0 m',
    '1000 m',
    '1.0 km',
    '12.3 km',
  ])
})
