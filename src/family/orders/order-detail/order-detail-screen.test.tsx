import { createBackend } from '@backend/backend'
import { players } from '@test/phone-audio'
import { renderApp } from '@test/render-app'
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native'

const login = { role: 'family', phone: '13800000001' } as const
const DETAIL = '/api/v1/orders/5'
const SOON = { timeout: 6000 }

const header = () => screen.getAllByRole('heading').find((one) => one.props['aria-live'])
const status = () => header()?.props.children
const reads = (text: string) => waitFor(() => expect(status()).toBe(text), SOON)
const missing = () => screen.queryByText('订单不存在')

test('whatever happens to an order shows by itself, also after the line was dead', async () => {
  const { levers } = await renderApp('/family/order-detail?id=5', { login })
  await reads('待接单')
  expect(screen.getByText('派单进度')).toBeOnTheScreen()
  fireEvent.press(screen.getByText('联系护理员'))
  await screen.findByText('平台正在为您匹配护理员')

  levers.playOrder({ id: 5, move: 'accept' })
  await reads('待上门')
  expect(screen.getByText('护理员王秀兰')).toBeOnTheScreen()
  expect(screen.getByText('联系')).toBeOnTheScreen()

  levers.planFault({ path: DETAIL, lost: 'request', times: 99 })
  levers.playOrder({ id: 5, move: 'arrive' })
  await act(() => jest.advanceTimersByTimeAsync(20_000))
  expect([status(), missing()]).toEqual(['待上门', null])
  levers.clearFaults()
  await reads('待服务')
  expect(screen.getByText(/个轨迹点/)).toBeOnTheScreen()

  levers.playOrder({ id: 5, move: 'start' })
  await reads('服务中')
  expect(screen.getByText('全程录音留证中')).toBeOnTheScreen()

  levers.playOrder({ id: 5, move: 'end' })
  levers.playOrder({ id: 5, move: 'complete', undone: true })
  await reads('已完成')
  expect(screen.getByText('未完成')).toBeOnTheScreen()
  expect(screen.getByText('服务影像资料')).toBeOnTheScreen()
  await screen.findByText('本次服务记录')
  fireEvent.press(screen.getByText('联系客服'))
  await waitFor(() => expect(screen).toHavePathname('/family/chat'))
})

test('an order is found by its number, and read no more once it is over', async () => {
  const [first] = createBackend().levers.records('service_orders') as { order_no?: string }[]
  const { levers } = await renderApp(`/orders/${first?.order_no}`, { login })
  await reads('已完成')
  levers.planFault({ path: '/api/v1/orders/1', status: 404 })
  await act(() => jest.advanceTimersByTimeAsync(11_000))
  expect(status()).toBe('已完成')
})

test.each([
  ['an unknown order', '/family/order-detail?id=999'],
  ['an unknown number', '/orders/QH0'],
  ['a path in place of an id', '/family/order-detail?id=..%2Forders%2F5'],
  ['a folder in place of an id', '/family/order-detail?id=..'],
  ['no order', '/family/order-detail?id='],
])('%s is missing, and the way back leads to the orders', async (_, path) => {
  await renderApp(path, { login })
  await screen.findByText('订单不存在')
  fireEvent.press(screen.getByText('返回'))
  await waitFor(() => expect(screen).toHavePathname('/orders'))
})

test("another family's order is missing", async () => {
  await renderApp('/family/order-detail?id=5', { login: { role: 'family', phone: '13800000002' } })
  await screen.findByText('订单不存在')
})

test('an order that is taken away disappears; one that could not be read at first comes', async () => {
  const { levers } = await renderApp('/family/order-detail?id=5', {
    login,
    before: ({ levers }) => levers.planFault({ path: DETAIL, status: 502, times: 2 }),
  })
  await waitFor(() => expect(missing()).toBeOnTheScreen(), SOON)
  await reads('待接单')
  // What a foreign network answers in place of the backend is no order.
  levers.planFault({ path: DETAIL, status: 200, body: '<html>Log in</html>' })
  await act(() => jest.advanceTimersByTimeAsync(5000))
  expect(status()).toBe('待接单')
  levers.planFault({ path: DETAIL, status: 404 })
  await waitFor(() => expect(missing()).toBeOnTheScreen(), SOON)
})

test('the reminder is read aloud, stopped, and read again from the start', async () => {
  const { levers } = await renderApp('/family/order-detail?id=4', { login })
  await reads('待上门')
  const press = () => fireEvent.press(screen.getByLabelText('语音播报服务提醒'))
  press()
  await screen.findByText('正在播报服务提醒…')
  act(() => players[0]?.change({ currentTime: 5 }))
  expect(screen.getByText('50%')).toBeOnTheScreen()
  press()
  await screen.findByText('播报已暂停，可再次点击喇叭重新播报')
  expect(players).toHaveLength(0)

  press()
  await screen.findByText('正在播报服务提醒…')
  act(() => players[0]?.change({ playing: false, didJustFinish: true }))
  expect(screen.queryByText(/播报/)).toBeNull()

  const path = '/api/v1/tts/synthesize'
  for (const audioUrl of ['', 'http://localhost/broken']) {
    levers.planFault({ path, status: 200, body: { audioUrl } })
    press()
    const alert = await screen.findByText('语音合成失败，请稍后重试')
    expect(alert).toBeOnTheScreen()
    fireEvent.press(screen.getByText('确定'))
  }

  press()
  await screen.findByText('正在播报服务提醒…')
  screen.unmount()
  expect(players).toHaveLength(0)
})

test('a reminder that comes after its screen has closed stays silent', async () => {
  await renderApp('/family/order-detail?id=4', { login })
  await reads('待上门')
  fireEvent.press(screen.getByLabelText('语音播报服务提醒'))
  expect(screen.getByText('正在合成语音…')).toBeOnTheScreen()
  screen.unmount()
  await act(() => jest.advanceTimersByTimeAsync(1000))
  expect(players).toHaveLength(0)
})

test('an order with nulls for what it lacks, and a record for its items, shows', async () => {
  const lacking = ['scheduled_time', 'addons_snapshot', 'tools_snapshot', 'media_files', 'events']
  const nulls = Object.fromEntries([...lacking, 'trackPoints'].map((name) => [name, null]))
  const order = { id: 4, order_no: 'QH4', status: 'pending_visit', caregiver: { name: '周敏' } }
  const body = {
    ...order,
    ...nulls,
    scheduled_date: '2026-05-01',
    items_snapshot: { label: '季卡' },
  }
  await renderApp('/family/order-detail?id=4', {
    login,
    before: ({ levers }) => levers.planFault({ path: '/api/v1/orders/4', status: 200, body }),
  })
  await reads('待上门')
  expect(screen.getByText('护理员周敏')).toBeOnTheScreen()
})
