import { createBackend } from '@backend/backend'
import AsyncStorage from '@react-native-async-storage/async-storage'
import { pass } from '@test/gestures'
import { router } from 'expo-router'
import { act, renderRouter, waitFor } from 'expo-router/testing-library'
import { markAuthHydrated, setAuthToken } from '@/core/api/api'
import { useServiceCity } from './service-city'

const CHENGDU = { id: 11, area_id: 51010401, city: '成都市', district: ' 锦江区 ' }
const CHONGQING = { id: 12, area_id: 50010501, city: '重庆市', district: '', is_default: true }

let asked: string[]
/** What the server has for the family, and what it waits for before it answers. */
let addresses: unknown
let gate: Promise<void>
/** The paths that fail. */
let down: string[]
let store: ReturnType<typeof useServiceCity>

beforeEach(() => {
  const backend = createBackend({ levers: true })
  markAuthHydrated()
  setAuthToken(backend.levers.signIn({ role: 'family', phone: '13800000001' }).token)
  asked = []
  addresses = [CHENGDU, CHONGQING]
  gate = Promise.resolve()
  down = []
  globalThis.fetch = async (input, init) => {
    const path = new URL(String(input)).pathname
    asked.push(path)
    if (down.some((end) => path.endsWith(end))) return new Response('{}', { status: 400 })
    if (!path.endsWith('/family/addresses')) return backend.fetch(new Request(input, init))
    const answer = Response.json(addresses)
    await gate
    return answer
  }
})

function openScreen() {
  renderRouter({
    index: function Probe() {
      store = useServiceCity()
      return null
    },
    other: () => null,
  })
}

const shows = (city: object) => waitFor(() => expect(store).toMatchObject(city))

const NOWHERE = { cityId: null, regionId: null, cityName: null, orgName: null, addressId: null }

test('the address decides on the city', async () => {
  await AsyncStorage.setItem('qhlj_selected_address_v1', '11')
  openScreen()
  const chengdu = { cityId: 1, cityName: '成都', orgName: '成都分公司', reason: 'ok' }
  await shows({ ...chengdu, regionId: 510104, addressId: 11 })

  const cases: [unknown, object, string?][] = [
    [
      [{ ...CHENGDU, id: 1 }, CHONGQING],
      { cityId: 2, regionId: null, addressId: 12, reason: 'ok' },
    ],
    [[{ ...CHENGDU, id: 1 }], { ...chengdu, addressId: 1 }],
    [[CHENGDU], { ...chengdu, regionId: null }, '/catalog/counties'],
    [[CHENGDU], { ...chengdu, regionId: 510104, orgName: null }, '/auth/cities'],
    [[CHENGDU], { ...NOWHERE, reason: 'no_address' }, '/catalog/areas'],
    [[{ ...CHENGDU, area_id: 7 }], { ...NOWHERE, addressId: 11, reason: 'ok' }],
    [
      [{ ...CHENGDU, area_id: null }],
      { ...chengdu, cityName: '成都市', regionId: null, reason: 'area_not_open' },
    ],
    [
      [{ id: 4, province: '重庆市', city: '市辖区' }],
      { cityId: 2, cityName: '重庆市', addressId: 4, reason: 'area_not_open' },
    ],
    [[{ id: 5, province: '四川省' }], { ...NOWHERE, addressId: 5, reason: 'area_not_open' }],
    [
      [{ id: 3, city: '杭州市' }],
      { ...NOWHERE, cityName: '杭州市', addressId: 3, reason: 'area_not_open' },
    ],
    [{ error: 'no list' }, { ...NOWHERE, reason: 'no_address' }],
  ]
  for (const [list, city, failing] of cases) {
    addresses = list
    down = failing ? [failing] : []
    act(() => store.refresh())
    await shows(city)
  }
})

test('the last choice wins, whichever answer comes last', async () => {
  let open = () => {}
  gate = new Promise((resolve) => {
    open = resolve
  })
  addresses = []
  openScreen()
  await waitFor(() => expect(asked).toHaveLength(1))
  gate = Promise.resolve()
  addresses = [CHENGDU, CHONGQING]
  act(() => store.setSelectedAddress(11))
  await shows({ addressId: 11 })

  await act(async () => open())
  expect(store.addressId).toBe(11)
  expect(await AsyncStorage.getItem('qhlj_selected_address_v1')).toBe('11')

  act(() => store.setSelectedAddress(null))
  await shows({ addressId: 12 })
  expect(await AsyncStorage.getItem('qhlj_selected_address_v1')).toBeFalsy()
})

test('a failed reading on the way back to a screen keeps the city', async () => {
  openScreen()
  await shows({ cityId: 2 })
  act(() => router.push('/other'))
  asked = []
  down = ['/family/addresses']
  act(() => router.back())
  await waitFor(() => expect(asked).toHaveLength(1))
  await pass(100)
  expect(store.cityId).toBe(2)
})

test("a guest neither sees the last family's city nor asks for addresses", async () => {
  openScreen()
  await shows({ cityId: 2 })
  asked = []
  act(() => router.push('/other'))
  setAuthToken(null)
  act(() => router.back())
  await shows({ ...NOWHERE, reason: 'no_address' })
  expect(asked).toEqual([])
})
