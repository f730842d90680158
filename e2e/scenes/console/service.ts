import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const stage = (levers: Levers) => levers.addSampleTickets(undefined)

const open =
  (subject: string, ...buttons: string[]) =>
  async (page: Page) => {
    await page.getByRole('list', { name: '工单' }).getByText(subject).first().click()
    await page.getByRole('log').waitFor()
    await tap(...buttons)(page)
  }

export const scenes: Scene[] = [
  { path: '/admin/support', stage, empty: true },
  { path: '/admin/support', note: 'city', stage, steps: open('家政咨询', '补录到城市') },
  { path: '/branch/support', stage },
  {
    path: '/branch/support?ticket=5',
    note: 'menu',
    stage,
    steps: tap('家政快捷问题配置', '更多操作：#6'),
  },
  { path: '/admin/hq-support?ticket=4', stage },
  { path: '/admin/message-center', stage, empty: true },
  { path: '/branch/message-center?board=cs', stage },
]
