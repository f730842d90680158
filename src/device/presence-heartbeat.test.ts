import { act, renderHook } from '@testing-library/react-native'
import { AppState } from 'react-native'
import { markAuthHydrated } from '@/core/api/api'
import { usePresenceHeartbeat } from './presence-heartbeat'

afterEach(() => jest.useRealTimers())

test('the user is reported at once and every 30 s, while the app is in front', async () => {
  jest.useFakeTimers()
  markAuthHydrated()
  let beats = 0
  globalThis.fetch = async () => {
    beats++
    return new Response('{}', { status: 503 })
  }
  AppState.currentState = 'active'
  const { rerender, unmount } = renderHook(usePresenceHeartbeat, { initialProps: true })
  const after = async (ms: number) => {
    await act(() => jest.advanceTimersByTimeAsync(ms))
    return beats
  }
  const report = (state: 'active' | 'background') =>
    jest.mocked(AppState.addEventListener).mock.lastCall?.[1](state)

  expect(await after(0)).toBe(1)
  expect(await after(30_000)).toBe(2)
  report('background')
  expect(await after(60_000)).toBe(2)
  report('active')
  expect(await after(0)).toBe(3)
  expect(await after(30_000)).toBe(4)
  rerender(false)
  expect(await after(60_000)).toBe(4)
  rerender(true)
  expect(await after(0)).toBe(5)
  unmount()
  expect(await after(60_000)).toBe(5)
})
