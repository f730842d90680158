import { createBackend } from '@backend/backend'
import AsyncStorage from '@react-native-async-storage/async-storage'
import { act, renderHook, waitFor } from '@testing-library/react-native'
import { markAuthHydrated } from '@/core/api/api'
import { Toast } from '@/core/toast/toast'
import { LoginFlowProvider, useLoginFlow } from './login-flow'

const LIST = '/api/v1/agreements/login-list'
const ENV = '/api/v1/meta/env'
const agreement = (agreementId: number) => ({
  agreementId,
  versionId: agreementId * 10,
  versionNo: '1.0',
  name: `协议${agreementId}`,
  content: '',
})

const toast = jest.spyOn(Toast, 'show').mockReturnValue(true)

beforeAll(markAuthHydrated)
beforeEach(() => toast.mockClear())

/** The login flow against a backend that names its environment as `env`, or does not say. */
async function start(env?: string) {
  const { fetch, levers } = createBackend()
  const asked: string[] = []
  globalThis.fetch = (input, init) => {
    const request = new Request(input, init)
    const { pathname, search } = new URL(request.url)
    if (pathname === LIST) asked.push(search)
    return fetch(request)
  }
  if (env) await AsyncStorage.setItem('qinghe_env_mode', env)
  levers.planFault({ path: ENV, ...(env ? { status: 200, body: { env } } : { status: 500 }) })
  const { result } = renderHook(() => useLoginFlow(), { wrapper: LoginFlowProvider })
  const open = (role: 'family' | 'caregiver') => act(async () => result.current.setRole(role))
  return { flow: result, levers, asked, open }
}

test('one list per role, with its ticks; a late answer of the other role is dropped', async () => {
  const { flow, levers, asked, open } = await start()
  levers.planFault({ path: LIST, status: 200, body: { list: [agreement(7)] }, delay: 100 })
  await open('family')
  levers.planFault({ path: LIST, status: 200, body: { list: [agreement(1), agreement(2)] } })
  await open('caregiver')
  await waitFor(() => expect(flow.current.agreements).toHaveLength(2))
  await act(() => new Promise((resolve) => setTimeout(resolve, 150)))
  expect(flow.current.agreements.map(({ name }) => name)).toEqual(['协议1', '协议2'])

  expect(flow.current.allAgreed).toBe(false)
  act(() => flow.current.setAllAgree(true))
  expect(flow.current.ensureAgreed()).toBe(true)
  act(() => flow.current.toggleAgreement(2))
  expect(flow.current.agreedIds).toEqual({ 1: true, 2: false })
  expect([flow.current.allAgreed, flow.current.ensureAgreed()]).toEqual([false, false])
  expect(toast).toHaveBeenCalledWith(
    expect.objectContaining({ type: 'error', text1: '请先阅读并同意全部服务协议' }),
  )

  await open('caregiver')
  expect(flow.current.agreedIds).toEqual({ 1: true, 2: false })
  expect(asked).toEqual(['?role=family', '?role=caregiver'])
})

test('ticks that only a test system sets go when it turns out to be production', async () => {
  const { flow, levers, open } = await start('test')
  await open('family')
  await waitFor(() => expect(flow.current.allAgreed).toBe(true))

  levers.planFault({ path: ENV, status: 200, body: { env: 'prod' }, delay: 100 })
  const next = renderHook(() => useLoginFlow(), { wrapper: LoginFlowProvider }).result
  await act(async () => next.current.setRole('family'))
  await waitFor(() => expect(next.current.allAgreed).toBe(true))
  await waitFor(() => expect(next.current.agreedIds).toEqual({ 1: false, 2: false }))
})

test('a failed list is asked for again, an empty one leaves a tick of its own', async () => {
  const { flow, levers, asked, open } = await start('prod')
  levers.planFault({ path: LIST, status: 400, body: { error: '参数错误' }, times: 3 })
  await open('family')
  await waitFor(() => expect(flow.current.isLoading).toBe(false))
  expect(toast).not.toHaveBeenCalled()
  await open('family')
  await waitFor(() => expect(flow.current.isLoading).toBe(false))

  await act(async () => flow.current.retry())
  await waitFor(() => expect(flow.current.hasFailed).toBe(true))
  act(() => flow.current.setAllAgree(true))
  expect([flow.current.allAgreed, asked.length]).toEqual([false, 3])

  levers.planFault({ path: LIST, status: 200, body: { list: [] } })
  await act(async () => flow.current.retry())
  await waitFor(() => expect(flow.current.isLoading).toBe(false))
  expect(flow.current.allAgreed).toBe(false)
  act(() => flow.current.setAllAgree(true))
  expect(flow.current.allAgreed).toBe(true)
})
