import { markAuthHydrated } from '@/core/api/api'
import { queryClient } from '@/core/query/query-client'
import { watchPayment } from './watch-payment'

beforeAll(markAuthHydrated)
beforeEach(() => void jest.useFakeTimers())
afterEach(() => {
  queryClient.clear()
  jest.useRealTimers()
})

/** Each request is answered by the next status; without one it fails. */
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
  const stop = watchPayment(7, {
    onPaid: () => told.push('paid'),
    onEnded: () => told.push('ended'),
    onLimit: () => told.push('limit'),
  })
  return { asked, told, stop }
}

test('asks every 3 s, whatever fails, until the order is paid', async () => {
  const { asked, told } = watch('pending_payment', undefined, 'booked', 'booked')
  await jest.advanceTimersByTimeAsync(30_000)
  expect(asked).toEqual([3000, 6000, 9000])
  expect(told).toEqual(['paid'])
})

test('ends with an order that is off, at the limit, or when told', async () => {
  const off = watch('refunding')
  await jest.advanceTimersByTimeAsync(10_000)
  expect(off.told).toEqual(['ended'])
  const stopped = watch('paid')
  stopped.stop()
  const late = watch()
  await jest.advanceTimersByTimeAsync(120_000)
  expect(late.told).toEqual([])
  await jest.advanceTimersByTimeAsync(60_000)
  expect([late.told, stopped.told]).toEqual([['limit'], []])
  expect(late.asked).toHaveLength(41)
})
