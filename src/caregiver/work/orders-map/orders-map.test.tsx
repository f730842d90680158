import { choose, failRead, retry, see } from '@test/gestures'
import { placePhone } from '@test/phone-position'
import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { act, screen, waitFor } from 'expo-router/testing-library'
import type { OrderStatus } from '@/core/status/order-status'
import type { CaregiverOrder } from '../caregiver-order'
import { pinStatus, pinsOf, regionOf } from './order-pins'

process.env.EXPO_PUBLIC_APP_FLAVOR = 'caregiver'

const login = { role: 'caregiver', phone: '13800000101' } as const

test('the orders with their distance; a filter leaves the counts alone', async () => {
  placePhone({ latitude: 30.6541, longitude: 104.0812, accuracy: 10 })
  await renderApp('/caregiver/map', { login })
  await screen.findByRole('button', { name: /林国栋，待上门，距我 \d+ m，服务：上门助浴/ })
  await screen.findByText(/^四川省成都市锦江区.*/)
  await choose('已完成 2')
  expect(screen.getAllByText(/^服务：/)).toHaveLength(2)
  expect(screen.queryByText('待上门')).toBeNull()
  screen.getByRole('radio', { name: '已接单 1' })
})

test('neither a refused position nor a failed reload takes the orders away', async () => {
  const { levers } = await renderApp('/caregiver/map', { login })
  await screen.findByText('未授权定位')
  await screen.findByText('待上门')
  expect(screen.queryByText(/距我/)).toBeNull()
  act(() => router.push('/caregiver/insurance'))
  await screen.findByText('保障生效中')
  levers.playOrder({ id: 4, move: 'arrive' })
  levers.planFault({ path: '/api/v1/caregiver/orders', status: 400 })
  act(() => router.back())
  await screen.findByText('工单位置加载失败')
  screen.getByText('待上门')
  await retry()
  await screen.findByText('待服务')
  await waitFor(() => expect(screen.queryByText('工单位置加载失败')).toBeNull())
})

test('orders that could not be read are not counted as none', async () => {
  await renderApp('/caregiver/map', {
    login,
    before: (it) => failRead(it, '/api/v1/caregiver/orders'),
  })
  await see('工单位置加载失败')
  expect(screen.queryByText(/ 0$|暂无工单/)).toBeNull()
})

const at = (
  id: number,
  lat: number | string | null,
  status: OrderStatus = 'completed',
): CaregiverOrder => ({
  id,
  status,
  address_snapshot: { lat, lng: 104 },
})
const pins = pinsOf({
  pending: [at(1, null), at(2, ''), at(3, '31', 'odd' as OrderStatus)],
  active: [],
  done: [at(4, 32)],
})

test('only an order with a place has a pin', () => {
  expect(pins).toMatchObject([
    { orderId: 3, lat: 31, elderName: '长者', serviceName: '照护服务', address: '' },
    { orderId: 4 },
  ])
  expect(pinStatus(pins[0]!).text).toBe('待接单')
})

const own = { lat: 30, lng: 104 }

test.each([
  [{ pins: [], filter: 'all' }, 29.56301, 12],
  [{ pins, filter: 'done' }, 32, 12],
  [{ pins, filter: 'active' }, 31, 12],
  [{ pins, filter: 'done', own }, 30, 12],
  [{ pins, filter: 'done', own, located: pins[0] }, 31, 15],
] satisfies [Parameters<typeof regionOf>[0], number, number][])(
  'the middle of the map, case %#',
  (sight, lat, zoom) => {
    expect(regionOf(sight)).toMatchObject({ lat, zoom })
  },
)
