import { arriveAt, press } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native'
import { router } from 'expo-router'
import { onCaregiverTabReselect } from './tab-reselect'

process.env.EXPO_PUBLIC_APP_FLAVOR = 'caregiver'

const login = { role: 'caregiver', phone: '13800000101' } as const
const halls = () => screen.queryAllByText(/选单大厅/, { includeHiddenElements: true })

async function pressTab(name: string, path: string) {
  await press(name, 'tab')
  await arriveAt(path)
}

test('however often the tabs are pressed, there is one hall and nothing lies below it', async () => {
  await renderApp('/caregiver/home', { login })
  await screen.findByText('抢单大厅')
  const [hall] = halls()
  for (let round = 0; round < 2; round++) {
    await pressTab('派单', '/caregiver/orders')
    await pressTab('收入', '/caregiver/wallet')
    await pressTab('我的', '/caregiver/profile')
    await pressTab('选单', '/hall')
  }
  expect(halls().length).toBe(1)
  expect(halls()[0] === hall).toBe(true)
  expect(router.canGoBack()).toBe(false)

  await pressTab('预约', '/caregiver/schedule')
  await pressTab('派单', '/caregiver/orders')
  act(() => router.back())
  expect(screen).toHavePathname('/hall')
})

test('a press on the open tab is told to the screens and leads nowhere', async () => {
  await renderApp('/me', { login })
  await screen.findByRole('tab', { name: '我的', selected: true })
  const heard = jest.fn()
  const stop = onCaregiverTabReselect(heard)
  await pressTab('我的', '/caregiver/profile')
  await pressTab('选单', '/hall')
  stop()
  expect(heard).toHaveBeenCalledTimes(1)
  expect(router.canGoBack()).toBe(false)
})

test('who is sent home from a screen above a pool finds one hall and no pool below it', async () => {
  await renderApp('/hall')
  fireEvent.press(await screen.findByText('自动派单'))
  await screen.findByText('系统智能指派')
  fireEvent.press(await screen.findByText('去登录'))
  await waitFor(() => expect(screen).toHavePathname('/caregiver-login'))
  act(() => router.dismissTo('/hall'))
  await screen.findByText('抢单大厅')
  expect(halls().length).toBe(1)
  expect(router.canGoBack()).toBe(false)
})
