import { markAuthHydrated } from '@/core/api/api'
import { requestAlipayAuth } from './native-auth.web'
import { NativeAuthCancelled } from './native-auth-cancelled'

type Listener = (event: unknown) => void

const ORIGIN = 'http://localhost'
const ADDRESS = `${ORIGIN}/api/v1/auth/authorize?ticket=t`
const answer = { type: 'qingheleju-auth', channel: 'alipay', code: 'good' }

/** The few things that the flow asks of a browser. */
function browser({ blocked = false } = {}) {
  const listeners = new Set<Listener>()
  const page = {
    closed: false,
    close: jest.fn(),
    location: { replace: jest.fn() },
    document: { write: jest.fn() },
  }
  const assign = jest.fn()
  Object.assign(window, {
    open: () => (blocked ? null : page),
    location: { assign },
    addEventListener: (_: string, listener: Listener) => listeners.add(listener),
    removeEventListener: (_: string, listener: Listener) => listeners.delete(listener),
  })
  globalThis.fetch = async () => new Response(JSON.stringify({ url: ADDRESS }))
  const send = (event: object) => {
    for (const listener of [...listeners]) {
      listener({ source: page, origin: ORIGIN, data: answer, ...event })
    }
  }
  return { page, assign, send, listeners }
}

const until = async (isTrue: () => boolean) => {
  while (!isTrue()) await new Promise((resolve) => setTimeout(resolve, 5))
}

beforeAll(markAuthHydrated)

test('only the opened window can bring the code, and only from the own origin', async () => {
  const { page, send, listeners } = browser()
  const result = requestAlipayAuth('family')
  await until(() => listeners.size > 0)
  expect(page.location.replace).toHaveBeenCalledWith(ADDRESS)
  const forged = { ...answer, code: 'forged' }
  send({ source: {}, data: forged })
  send({ origin: 'https://elsewhere.example', data: forged })
  send({ data: { ...forged, channel: 'wechat' } })
  send({})
  expect(await result).toEqual({ authCode: 'good' })
  expect([page.close.mock.calls.length, listeners.size]).toEqual([1, 0])
})

test.each([
  [
    'cancelled there',
    (to: ReturnType<typeof browser>) =>
      to.send({ data: { ...answer, code: '', error: 'cancelled' } }),
    true,
  ],
  ['closed', (to: ReturnType<typeof browser>) => Object.assign(to.page, { closed: true }), false],
])('%s: nothing to report', async (_, end, isSaid) => {
  const opened = browser()
  const result = requestAlipayAuth('family').catch((error) => error)
  await until(() => opened.listeners.size > 0)
  end(opened)
  const error = await result
  expect(error).toBeInstanceOf(NativeAuthCancelled)
  expect(error.isSaid).toBe(isSaid)
})

test('without a window the page itself goes there', async () => {
  const { assign } = browser({ blocked: true })
  void requestAlipayAuth('family')
  await until(() => assign.mock.calls.length > 0)
  expect(assign).toHaveBeenCalledWith(ADDRESS)
})
