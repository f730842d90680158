import { QueryClientProvider } from '@tanstack/react-query'
import { pass } from '@test/gestures'
import { renderHook } from '@testing-library/react-native'
import { markAuthHydrated } from '@/core/api/api'
import { queryClient } from '@/core/query/query-client'
import { serviceOrderPayment } from './pay-requests'
import { usePaymentWatch } from './use-payment-watch'

beforeAll(markAuthHydrated)
beforeEach(() => void jest.useFakeTimers())
afterEach(() => {
  queryClient.clear()
  jest.useRealTimers()
})

/** Answers each request with the next status; without one it fails. */
function watch(...statuses: (string | undefined)[]) {
  const asked: number[] = []
  const began = Date.now()
  globalThis.fetch = async () => {
    asked.push(Date.now() - began)
    const status = statuses.shift()
    if (!status) return new Response('{"error":"x"}', { status: 404 })
    return new Response(JSON.stringify({ id: 7, status }))
  }
  const told: string[] = []
  const on = {
    paid: () => told.push('paid'),
    ended: () => told.push('ended'),
    late: () => told.push('limit'),
  }
  const { unmount: stop } = renderHook(() => usePaymentWatch(serviceOrderPayment(7), began, on), {
    wrapper: (props) => <QueryClientProvider client={queryClient} {...props} />,
  })
  return { asked, told, stop }
}

test('asks every 3 s, whatever fails, until the order is paid', async () => {
  const { asked, told } = watch('pending_payment', undefined, 'booked', 'booked')
  await pass(30_000)
  expect(asked).toEqual([3000, 6000, 9000])
  expect(told).toEqual(['paid'])
})

test('ends with an order that is off, at the limit, or when told', async () => {
  const off = watch('refunding')
  await pass(10_000)
  expect(off.told).toEqual(['ended'])
  const stopped = watch('paid')
  stopped.stop()
  await pass(10_000)
  const late = watch()
  await pass(120_000)
  expect(late.told).toEqual([])
  await pass(60_000)
  expect([late.told, stopped.told]).toEqual([['limit'], []])
  expect(late.asked).toHaveLength(41)
})
