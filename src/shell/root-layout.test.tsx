import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { act, screen, waitFor } from 'expo-router/testing-library'

const family = { role: 'family', phone: '13800000001' } as const

test('a device is registered for push once per login, not once per screen', async () => {
  const backend = await renderApp('/', { login: family })
  const devices = () => backend.levers.records('push_devices')
  await waitFor(() => expect(devices()).toMatchObject([{ id: 1, role: 'family' }]))

  await act(async () => router.push('/family/booking'))
  await waitFor(() => expect(screen).toHavePathname('/family/booking'))
  expect(devices()).toMatchObject([{ id: 1 }])
})

test('a login that has run out ends on the login page, which says why', async () => {
  const year = 365 * 24 * 3600 * 1000
  await renderApp('/', { login: family, before: ({ levers }) => levers.advanceClock(year) })

  await screen.findByText('登录已过期，请重新登录')
  expect(screen).toHavePathname('/family-login')
})
