import { arriveAt, choose, failRead, press, pressText, see } from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { screen } from 'expo-router/testing-library'

test('a message is archived, restored, and opened where it is worked', async () => {
  const { levers } = await renderConsole('/branch/message-center?board=review', 'chongqing-cs', {
    before: ({ levers }) => levers.addSampleTickets(undefined),
  })
  await see('该板块暂无消息')
  await choose('客服管理（4）')
  levers.planFault({ path: '/api/v1/branch/inbox/archive', status: 400 })
  await press('归档')
  await see('归档失败，请稍后重试')
  await press('归档')
  await choose('已归档（1）')
  await press('恢复')
  await see('暂无已归档消息')
  await choose('客服管理（4）')
  await pressText('咨询 · 周建国 · 周六的预约想改到下午')
  await arriveAt('/branch/support')
  await see('#12 周六的预约想改到下午')
  await see('未读 1 条 · 共 4 条')
})

test('an inbox that cannot be read shows no zeros', async () => {
  await renderConsole('/admin/message-center', 'hq', {
    before: (backend) => failRead(backend, '/api/v1/admin/inbox', 9),
  })
  await see('消息加载失败，请稍后重试')
  expect(screen.queryByText(/（0）|未读 0 条/)).toBeNull()
})
