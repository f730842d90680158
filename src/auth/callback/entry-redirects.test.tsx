import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { act, screen, waitFor } from 'expo-router/testing-library'
import { writeAuth } from '@/core/logins/saved-logins'

const FAMILY = { role: 'family', phone: '13800000001' } as const
const CONSOLE = { role: 'admin', phone: '13800000201' } as const

test.each([
  ['a family', FAMILY, '/'],
  ['a guest', undefined, '/family-login'],
  ['a console account', CONSOLE, '/family-login'],
])('the entry address of the family home leads %s on', async (_, login, path) => {
  await renderApp('/family/home', { login })
  await waitFor(() => expect(screen).toHavePathname(path))
})

test('coming from a console, a family finds its saved login', async () => {
  const { levers } = await renderApp('/scan-login', { login: CONSOLE })
  await screen.findByText('二维码已失效')
  await writeAuth('family', levers.signIn(FAMILY))
  act(() => router.push('/family/home'))
  await waitFor(() => expect(screen).toHavePathname('/'))
})
