import { clientOf } from '@backend/client'
import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { act, fireEvent, screen, waitFor } from 'expo-router/testing-library'

// Read when the first test builds the app.
process.env.EXPO_PUBLIC_APP_FLAVOR = 'caregiver'

const CAREGIVER = { role: 'caregiver', phone: '13800000101' } as const

test('a caregiver reads what is in force and what she has signed', async () => {
  const backend = await renderApp('/hall', { login: CAREGIVER })
  const ask = clientOf(backend, CAREGIVER)
  const [first, second] = (await ask('GET', '/api/v1/agreements/effective')).body.list
  await ask('POST', '/api/v1/agreements/sign', { body: first })
  act(() => router.push('/caregiver/agreements'))

  const isUnsigned = { name: `${second.name}，未签署` }
  fireEvent.press(await screen.findByRole('button', { name: `${first.name}，已签署` }))
  expect(screen.getByText(/^本人签署于 \d{4}\/\d{1,2}\/\d{1,2} \d\d:\d\d:\d\d$/)).toBeTruthy()
  expect(screen.getByText(first.content.split('\n')[0])).toBeTruthy()
  expect(screen.getByText('签署版本 v1.0')).toBeTruthy()

  // One at a time.
  fireEvent.press(screen.getByRole('button', isUnsigned))
  expect(screen.getByText(second.content.split('\n')[0])).toBeTruthy()
  expect(screen.queryByText(/^本人签署于/)).toBeNull()
  fireEvent.press(screen.getByRole('button', isUnsigned))
  expect(screen.queryByText(second.content.split('\n')[0])).toBeNull()
})

test('a failed load shows both lists empty', async () => {
  await renderApp('/caregiver/agreements', {
    login: CAREGIVER,
    before: ({ levers }) =>
      levers.planFault({ path: '/api/v1/agreements/*', status: 500, times: 9 }),
  })
  expect(await screen.findByText('暂无生效协议')).toBeTruthy()
  expect(screen.getByText('暂无签署记录')).toBeTruthy()
})

test('a guest is asked to log in', async () => {
  await renderApp('/caregiver/agreements')
  await waitFor(() => expect(screen).toHavePathname('/caregiver-login'))
})
