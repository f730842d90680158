import { retry } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { screen } from 'expo-router/testing-library'

process.env.EXPO_PUBLIC_APP_FLAVOR = 'caregiver'

const login = { role: 'caregiver', phone: '13800000101' } as const
const path = '/api/v1/caregiver/behavior-score'

test('the score with its level and what has changed it, after a load that failed', async () => {
  await renderApp('/caregiver/behavior-score', {
    login,
    before({ levers }) {
      levers.playOrder({ id: 4, move: 'giveBack' })
      levers.planFault({ path, status: 400, body: { message: '行为分正在结算' } })
    },
  })
  await screen.findByText('行为分正在结算')
  await retry()
  await screen.findByText('97')
  for (const text of ['A级', '取消订单', '-5', '102 → 97', '优质评价', '+2']) screen.getByText(text)
  expect(screen.queryByText(/冻结/)).toBeNull()
})

const log = { id: 1, event_type: 'late', score_delta: 0, score_before: 55, score_after: 55 }

test.each([
  [{ logs: 'none' }, ['100', '暂无变动记录'], /级/],
  [{ current_level: 'E', withdraw_blocked: true }, ['A级', '提现权限已被冻结'], /接单权限/],
  [
    { current_level: 'D', dispatch_blocked: true, withdraw_blocked: true, logs: [log] },
    ['D级', '接单权限已被冻结 提现权限已被冻结', 'late', '系统触发', '0'],
    /暂无/,
  ],
  ['<html>请先登录本店网络</html>', ['点击重试'], /100/],
])('the answer %j', async (body, shown, absent) => {
  await renderApp('/caregiver/behavior-score', {
    login,
    before: ({ levers }) => levers.planFault({ path, status: 200, body }),
  })
  for (const text of shown) await screen.findByText(text)
  expect(screen.queryByText(absent)).toBeNull()
})
