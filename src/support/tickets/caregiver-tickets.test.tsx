import { failRead, retry, see } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { screen } from 'expo-router/testing-library'

process.env.EXPO_PUBLIC_APP_FLAVOR = 'caregiver'

test('a list that cannot be read files nothing, until its retry has shown that there is none', async () => {
  const { levers } = await renderApp('/caregiver/support', {
    login: { role: 'caregiver', phone: '13800000101' },
    before: (backend) => failRead(backend, '/api/v1/support/tickets'),
  })
  await see('系统繁忙，请稍后重试')
  expect(levers.records('support_tickets')).toEqual([])
  await retry()
  await see('您好，我想咨询一下')
  expect(levers.records('support_tickets')).toMatchObject([{ role: 'caregiver', cityName: '成都' }])
})

test('a newcomer without a city is not told to add an address', async () => {
  await renderApp('/caregiver/support', { login: { role: 'caregiver', phone: '13800000102' } })
  await see('平台总部客服')
  expect(screen.queryByText('本城市客服')).toBeNull()
})
