import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const ask =
  (question: string, until: string, ...then: string[]) =>
  async (page: Page) => {
    await page.getByRole('textbox').fill(question)
    await page.getByRole('button', { name: '发送', exact: true }).click()
    await page.getByRole('button', { name: until }).waitFor()
    await tap(...then)(page)
  }

const ITEM = 'contextType=catalog&contextId=1&contextTitle=上门助浴&price=158'

export const scenes: Scene[] = [
  { path: '/family/order-chat?id=4' },
  { path: '/family/order-chat?id=3', note: 'closed' },
  { path: '/family/chat', reads: false },
  { path: `/family/chat?${ITEM}`, note: 'guest with an item', as: null },
  { path: '/family/chat', note: 'answered', steps: ask('上门助浴多少钱？', '已解决') },
  { path: '/family/chat', note: 'history', steps: ask('怎么退款？', '已解决', '历史会话') },
  {
    path: '/family/chat',
    note: 'failed answer',
    stage: (levers) => levers.spoilAnswer('error'),
    steps: ask('怎么退款？', '重试'),
  },
  { path: '/family/support', stage: (levers) => levers.addSampleTickets(undefined) },
  {
    path: '/family/support',
    note: 'list',
    stage: (levers) => levers.addSampleTickets(undefined),
    steps: tap('返回工单列表'),
  },
  { path: '/family/support?presetSubject=申请售后', note: 'filing' },
  { path: '/family/support', note: 'guest', as: null },
]
