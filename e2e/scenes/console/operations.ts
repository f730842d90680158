import type { Page } from 'playwright-core'
import type { Levers, Scene } from '../../screens/scene'

const tab = (name: string) => (page: Page) => page.getByRole('tab', { name }).click()

function stage(levers: Levers) {
  levers.addBusyDays(undefined)
  levers.addFamilies(undefined)
  levers.addReaders(undefined)
}

const HUB = '/admin/data-hub'

export const scenes: Scene[] = [
  { path: '/admin/dashboard', stage, empty: true, readme: 'cockpit' },
  { path: '/branch/dashboard?inspect=1', note: 'inspected', as: 'hq', stage },
  { path: '/admin/statistics', stage, empty: true },
  { path: '/admin/statistics', note: 'month', stage, steps: tab('月报') },
  { path: HUB, stage, empty: true },
  { path: HUB, note: 'content', stage, steps: tab('作品分析') },
  { path: HUB, note: 'services', stage, steps: tab('服务数据') },
  { path: HUB, note: 'users', stage, steps: tab('用户明细') },
  { path: '/branch/statistics', reads: false, dark: false },
  { path: '/branch/data-hub', reads: false, dark: false },
]
