import AsyncStorage from '@react-native-async-storage/async-storage'
import { renderHook, waitFor } from '@testing-library/react-native'
import { markAuthHydrated } from '@/core/api/api'
import { useEnvMode } from './use-env-mode'

const answer = (status: number, body: string) =>
  jest.fn(async () => new Response(body, { status })) as typeof globalThis.fetch

beforeAll(markAuthHydrated)

test('the environment is remembered, and only a good answer changes it', async () => {
  await AsyncStorage.setItem('qinghe_env_mode', 'prod')
  globalThis.fetch = answer(502, '{"error":"bad gateway"}')
  const first = renderHook(() => useEnvMode())
  expect(first.result.current).toBe('test')
  await waitFor(() => expect(first.result.current).toBe('prod'))

  globalThis.fetch = answer(200, '<html>')
  const second = renderHook(() => useEnvMode())
  expect(second.result.current).toBe('prod')
  await waitFor(() => expect(globalThis.fetch).toHaveBeenCalled())
  expect(second.result.current).toBe('prod')

  globalThis.fetch = answer(200, '{"env":"staging"}')
  const third = renderHook(() => useEnvMode())
  await waitFor(() => expect(third.result.current).toBe('staging'))
  await waitFor(async () => expect(await AsyncStorage.getItem('qinghe_env_mode')).toBe('staging'))
})
