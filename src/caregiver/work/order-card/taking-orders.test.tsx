import { clientOf } from '@backend/client'
import { answer, dialog, faceCamera, pass } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react-native'
import { router } from 'expo-router'

process.env.EXPO_PUBLIC_APP_FLAVOR = 'caregiver'

const ACCEPT = '/api/v1/caregiver/orders/5/accept'
const GRAB_HALL = '/caregiver/grab-hall'
const TERMS = /接单后如取消订单，将扣行为分 5 分$/
const as = (phone: string) => ({ role: 'caregiver', phone }) as const
const login = as('13800000101')

const card = async (id = 5) => within(await screen.findByTestId(`order-card-${id}`))

/** An approved caregiver who is online. */
const open = (path: string, faceDue = false) =>
  renderApp(path, {
    login,
    before: ({ levers }) => levers.setCaregiver({ phone: login.phone, isOnline: true, faceDue }),
  })

const statusOf = ({ levers }: Awaited<ReturnType<typeof open>>) =>
  (levers.records('service_orders').find(({ id }) => id === 5) as { status?: string }).status

const POOLS = [
  { path: GRAB_HALL, button: '抢单', done: '接单成功', failed: '接单失败' },
  { path: '/dispatch', button: '确认接单', done: '接单成功', failed: '操作失败' },
  { path: '/appointments', button: '立即认领', done: '认领成功', failed: '操作失败' },
]

describe.each(POOLS)('$path', ({ path, button, done, failed }) => {
  async function take() {
    fireEvent.press((await card()).getByText(button))
    if (path !== GRAB_HALL) return
    expect((await dialog()).getByText(TERMS)).toBeOnTheScreen()
    await answer('确认接单')
  }

  test('a guest is led to the login, also after a first load that failed', async () => {
    await renderApp(path, {
      before: ({ levers }) => levers.planFault({ path: '/api/v1/caregiver/*', status: 404 }),
    })
    fireEvent.press(await screen.findByText(path === GRAB_HALL ? '刷新一下' : '点击重试'))
    fireEvent.press((await card()).getByText(button))
    await answer('去登录')
    await waitFor(() => expect(screen).toHavePathname('/caregiver-login'))
  })

  test('after a passed face check the order is taken without another press', async () => {
    const backend = await open(path, true)
    await take()
    await answer('去核身')
    await waitFor(() => expect(screen).toHavePathname('/caregiver/face-verify'))
    expect(statusOf(backend)).toBe('pending_dispatch')
    await faceCamera()
    await screen.findByText(done)
    expect(screen).toHavePathname(path)
    expect(statusOf(backend)).toBe('pending_visit')
  })

  test('a wireless network’s login page takes no order; an accept whose answer is lost does', async () => {
    const backend = await open(path)
    await card()
    backend.levers.planFault({ path: ACCEPT, status: 200, body: '<html>请登录</html>' })
    await take()
    await (await dialog()).findByText(failed)
    await answer('OK')

    backend.levers.planFault({ path: ACCEPT, lost: 'answer', times: 2 })
    await take()
    await (await dialog()).findByText(done)
    expect(statusOf(backend)).toBe('pending_visit')
  })

  test('an order that was moved while its card was read is shown anew before it is taken', async () => {
    const backend = await open(path)
    await card()
    const scheduled_time = '19:45'
    backend.levers.changeRecord({ name: 'service_orders', id: 5, changes: { scheduled_time } })
    await take()
    await (await dialog()).findByText(failed)
    expect((await dialog()).getByText(/19:45/)).toBeOnTheScreen()
    expect(statusOf(backend)).toBe('pending_dispatch')
    await answer('OK')
    await (await card()).findByText(/19:45/)
    await take()
    await (await dialog()).findByText(done)
    expect(statusOf(backend)).toBe('pending_visit')
  })

  test('who comes second reads why, and the order leaves the list', async () => {
    const backend = await open(path)
    await card()
    // Where a press takes the order at once, the card says what giving it back costs.
    const terms = (await card()).queryByText(TERMS)
    expect(terms === null).toBe(path === GRAB_HALL)
    backend.levers.setCaregiver({ phone: '13800000104', isOnline: true })
    await clientOf(backend, as('13800000104'))('POST', ACCEPT)
    await take()
    await (await dialog()).findByText(failed)
    expect((await dialog()).getByText(/已被/)).toBeOnTheScreen()
    await answer('OK')
    await waitFor(() => expect(screen.queryByTestId('order-card-5')).toBeNull())
  })
})

test('a face check that is left takes no order', async () => {
  const backend = await open('/dispatch', true)
  fireEvent.press((await card()).getByText('确认接单'))
  await answer('去核身')
  await waitFor(() => expect(screen).toHavePathname('/caregiver/face-verify'))
  await faceCamera()
  await screen.findByText('核身已完成，正在返回…')
  act(() => router.back())
  await pass(5000)
  expect(statusOf(backend)).toBe('pending_dispatch')
})

test('the grab hall filters without changing its count, and leads into the trip', async () => {
  const backend = await open(GRAB_HALL)
  fireEvent.press(await screen.findByRole('radio', { name: '肌力训练' }))
  expect(screen.getAllByText('抢单')).toHaveLength(1)
  expect(screen.getByText('可抢 4 单')).toBeOnTheScreen()

  backend.levers.planFault({ path: ACCEPT, delay: 500 })
  fireEvent.press(screen.getByText('抢单'))
  await answer('确认接单')
  expect(await screen.findByRole('button', { name: '抢单中…' })).toBeDisabled()
  await pass(500)
  await answer('进入行程')
  await waitFor(() => expect(screen).toHavePathname('/caregiver/order-execute'))
})

test.each([
  [GRAB_HALL, '请先完成实名认证'],
  ['/dispatch', '需要实名认证'],
])('without a real name %s says %s', async (path, text) => {
  await renderApp(path, { login: as('13800000102') })
  const isGrab = path === GRAB_HALL
  fireEvent.press((await card()).getByText(isGrab ? '抢单' : '确认接单'))
  if (isGrab) await answer('确认接单')
  await (await dialog()).findByText(text)
})

test('the dispatch pool follows the platform while offline, and gives an order back', async () => {
  const backend = await renderApp('/dispatch', { login })
  fireEvent.press((await card()).getByText('拒单'))
  fireEvent.press(await screen.findByText('其他原因'))
  fireEvent.press(screen.getByText('确认拒单'))
  await screen.findByText('订单将立即重新派发给其他护理员')
  await answer('OK')
  await waitFor(() => expect(screen.queryByTestId('order-card-5')).toBeNull())

  await card(7)
  backend.levers.playOrder({ id: 7, move: 'accept' })
  await pass(8000)
  await screen.findByText('暂无待确认的指派单')
})
