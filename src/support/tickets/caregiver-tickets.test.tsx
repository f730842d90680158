import { clientOf } from '@backend/client'
import { failRead, gone, press, retry, see, type } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { act, screen } from 'expo-router/testing-library'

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

test('what customer service asks her is answered from its notice, and from her menu', async () => {
  const login = { role: 'caregiver', phone: '13800000101' } as const
  const backend = await renderApp('/caregiver/service-support', { login })
  await press(/^我的工单/)
  await see('暂无客服工单')
  expect(backend.levers.records('support_tickets')).toEqual([])

  for (const subject of ['迟到', '补贴']) {
    const body = { category: 'consult', subject, content: '想问一下' }
    await clientOf(backend, login)('POST', '/api/v1/support/tickets', { body })
  }
  backend.levers.playTicket({ id: 1, move: 'reply', text: '请问是哪一天？' })
  await act(async () => router.push('/caregiver/notifications'))
  await press(/^工单 #1 有新进展/)
  await see('城市客服处理中（工单 #1）')
  type('补充说明或回复客服…', '昨天')
  await press('发送')
  await see('昨天')
  expect(backend.levers.records('ticket_messages').at(-1)).toMatchObject({ ticketId: 1 })
  await press('返回工单列表')
  await see('补贴')
})

test('who cannot log in finds a number to call', async () => {
  await renderApp('/caregiver/support')
  await see('400-000-0000')
  await gone('本城市客服')
  await press('去登录')
  await see('手机验证码登录')
})
