import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const stage = (levers: Levers) => levers.addTwoMonths(undefined)

const openReversal = (page: Page) => page.getByRole('cell', { name: '已回退' }).first().click()

export const scenes: Scene[] = [
  { path: '/admin/finance', note: 'city', reads: false, steps: tap('财务城市') },
  { path: '/admin/finance/clearings', stage, empty: true },
  { path: '/branch/clearings', as: 'chongqing-finance', stage, dark: false },
  { path: '/admin/finance/clearings', note: 'detail', stage, steps: openReversal },
  { path: '/branch/finance', as: 'chongqing-finance', note: 'badge', reads: false, dark: false },
]
