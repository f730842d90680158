import { press } from '@test/gestures'
import { router, Stack } from 'expo-router'
import { act, renderRouter, screen } from 'expo-router/testing-library'
import { BackButton, resolveBackFallback } from './back-button'

const city = { roleScope: 'city' } as const
const staff = { accountType: 'region_staff' } as const
const hq = { roleScope: 'hq' } as const

test.each([
  ['family', null, '/admin/users', '/'],
  ['caregiver', null, '/orders/7', '/caregiver/home'],
  [null, null, '/branch/orders', '/branch/dashboard'],
  [null, null, '/admin/users', '/admin/dashboard'],
  ['admin', city, '/admin/users', '/admin/dashboard'],
  ['admin', city, '/hospital/orders', '/branch/dashboard'],
  ['admin', staff, '/hospital/orders', '/branch/dashboard'],
  ['admin', hq, '/hospital/orders', '/admin/dashboard'],
  [null, null, '/about', '/'],
] as const)('%s %j on %s goes back to %s', (role, profile, path, expected) => {
  expect(resolveBackFallback(role, profile, path)).toBe(expected)
})

test('without a login the caregiver app goes back to its hall', () => {
  const env = jest.replaceProperty(process, 'env', {
    ...process.env,
    EXPO_PUBLIC_APP_FLAVOR: 'caregiver',
  })
  jest.isolateModules(() => {
    const module = require('./back-button') as typeof import('./back-button')
    expect(module.resolveBackFallback(null, null, '/about')).toBe('/hall')
  })
  env.restore()
})

test('it goes back where it can, else to the fallback', async () => {
  renderRouter(
    {
      _layout: () => <Stack />,
      about: () => <BackButton fallback="/profile" />,
      profile: () => null,
      index: () => null,
    },
    { initialUrl: '/' },
  )
  act(() => router.push('/about'))
  await press('返回')
  expect(screen).toHavePathname('/')
  act(() => router.replace('/about'))
  await press('返回')
  expect(screen).toHavePathname('/profile')
})
