import { arriveAt, pressText } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { act, screen, waitFor } from '@testing-library/react-native'
import { router } from 'expo-router'

const login = { role: 'family', phone: '13800000001' } as const
const NOTICES = '/api/v1/family/notifications'

test('a guest is asked to log in', async () => {
  await renderApp('/notifications')
  await screen.findByText('登录后查看消息通知')
})

test('notices are new on the first visit only', async () => {
  const { levers } = await renderApp('/notifications', { login })
  expect((await screen.findAllByLabelText('未读')).length).toBeGreaterThan(0)
  const accounts = levers.records('accounts') as { id: number; phone?: string }[]
  const accountId = accounts.find(({ phone }) => phone === login.phone)!.id
  await waitFor(() =>
    expect(levers.records('notices')).not.toContainEqual(
      expect.objectContaining({ accountId, read: false }),
    ),
  )
  expect(screen.getAllByLabelText('未读').length).toBeGreaterThan(0)

  await pressText('联系客服')
  await arriveAt('/family/chat')
  act(() => router.back())
  await waitFor(() => expect(screen.queryByLabelText('未读')).toBeNull())
  expect(screen.getByText('订单 / 客服工单 / 活动通知')).toBeOnTheScreen()
})

test('whatever a notice holds can be shown', async () => {
  const body = [{ id: 1, type: 'toString', title: { text: '改期' }, read: true }]
  await renderApp('/family/notifications', {
    login,
    before: ({ levers }) => levers.planFault({ path: NOTICES, status: 200, body }),
  })
  await screen.findByText('{"text":"改期"}')
  expect(screen.getByText('订单')).toBeOnTheScreen()
})

test.each([
  [{ type: 'order', order_id: 4 }, '/family/order-detail'],
  [{ type: 'order', mall_order_id: 4 }, '/family/mall-order-detail'],
  [{ type: 'system', complaint_id: 1 }, '/family/complaints'],
  [{ type: 'system', plan_id: 1 }, '/family/care-plan-detail'],
  [{ type: 'order', order_id: 4, plan_id: 1 }, '/family/care-plan-detail'],
  [{ type: 'system', elder_id: 1 }, '/family/assessments'],
  [{ type: 'ticket' }, '/family/support'],
])('a notice of %p leads to where its matter stands', async (about, path) => {
  const body = [{ id: 1, title: '有新进展', content: '', read: true, ...about }]
  await renderApp('/notifications', {
    login,
    before: ({ levers }) => levers.planFault({ path: NOTICES, status: 200, body }),
  })
  await pressText('有新进展')
  await arriveAt(path)
})

test('no notices are not the same as none that could be read', async () => {
  const { levers } = await renderApp('/notifications', {
    login: { role: 'family', phone: '13800000002' },
    before: (backend) => backend.levers.planFault({ path: NOTICES, status: 502, times: 9 }),
  })
  await screen.findByText('消息加载失败，请稍后重试')
  levers.clearFaults()
  await pressText('重试')
  await screen.findByText('暂无通知')
})
