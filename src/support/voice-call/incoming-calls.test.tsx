import { arriveAt, gone, pass, press, pressTwice, see } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { screen, waitFor } from '@testing-library/react-native'

process.env.EXPO_PUBLIC_APP_FLAVOR = 'caregiver'

const caregiver = { role: 'caregiver', phone: '13800000101' } as const
const RINGING = '家属来电 · 订单 #4'

beforeAll(() => void jest.spyOn(console, 'warn').mockImplementation(() => {}))

test('a call rings on any screen until it is rejected, over or accepted', async () => {
  const backend = await renderApp('/caregiver/chat', { login: caregiver })
  const ring = () => backend.levers.ringCaregiver({ orderId: 4 })
  ring()
  await see(RINGING)
  await pressTwice('拒绝')
  await gone(RINGING)
  ring()
  await see(RINGING)
  backend.levers.advanceClock(30_000)
  await gone(RINGING)
  ring()
  await press('接听')
  await arriveAt('/caregiver/order-chat')
  await see('接听后进房失败，请稍后重试')
  expect(screen).toHavePathnameWithParams('/caregiver/order-chat?id=4')
  await press('关闭')
  await waitFor(() =>
    expect(backend.levers.records('voice_calls').slice(3)).toMatchObject(
      ['rejected', 'missed', 'completed'].map((status) => ({ status })),
    ),
  )
})

test('a slow answer does not close the call that has come meanwhile', async () => {
  const { levers } = await renderApp('/caregiver/chat', { login: caregiver })
  levers.ringCaregiver({ orderId: 4 })
  levers.planFault({ path: '/api/v1/call/answer', delay: 5000 })
  await press('接听')
  levers.playOrder({ id: 5, move: 'accept' })
  levers.ringCaregiver({ orderId: 5 })
  await see('家属来电 · 订单 #5')
  await pass(5000)
  await arriveAt('/caregiver/order-chat')
  screen.getByText('家属来电 · 订单 #5')
})
