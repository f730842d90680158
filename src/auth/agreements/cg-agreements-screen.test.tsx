import { clientOf } from '@backend/client'
import { answerWithLoginPage, arriveAt, press, retry, see, seeFailure } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { act, screen } from 'expo-router/testing-library'

// Read when the first test builds the app.
process.env.EXPO_PUBLIC_APP_FLAVOR = 'caregiver'

const CAREGIVER = { role: 'caregiver', phone: '13800000101' } as const

test('a caregiver reads what is in force and what she has signed', async () => {
  const backend = await renderApp('/hall', { login: CAREGIVER })
  const ask = clientOf(backend, CAREGIVER)
  const [first, second] = (await ask('GET', '/api/v1/agreements/effective')).body.list
  await ask('POST', '/api/v1/agreements/sign', { body: first })
  act(() => router.push('/caregiver/agreements'))

  const unsigned = `${second.name}，未签署`
  await press(`${first.name}，已签署`)
  expect(screen.getByText(/^本人签署于 \d{4}\/\d{1,2}\/\d{1,2} \d\d:\d\d:\d\d$/)).toBeTruthy()
  expect(screen.getByText(first.content.split('\n')[0])).toBeTruthy()
  expect(screen.getByText('签署版本 v1.0')).toBeTruthy()

  // One at a time.
  await press(unsigned)
  expect(screen.getByText(second.content.split('\n')[0])).toBeTruthy()
  expect(screen.queryByText(/^本人签署于/)).toBeNull()
  await press(unsigned)
  expect(screen.queryByText(second.content.split('\n')[0])).toBeNull()
})

test('a failed load is no empty list, and can be tried again', async () => {
  await renderApp('/caregiver/agreements', {
    login: CAREGIVER,
    before: (backend) => answerWithLoginPage(backend, '/api/v1/agreements/signed'),
  })
  await seeFailure()
  expect(screen.queryByText(/^暂无/)).toBeNull()
  await retry()
  await see('当前生效协议')
})

test('a guest is asked to log in', async () => {
  await renderApp('/caregiver/agreements')
  await arriveAt('/caregiver-login')
})
