import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const stage = (levers: Levers) => levers.addDrawings(undefined)

const tab = (name: string) => (page: Page) => page.getByRole('tab', { name }).click()

async function openRefunded(page: Page) {
  await page.getByText('逆向结算明细').first().click()
  await page.getByText('退款完成').waitFor()
}

const FRAME = { path: '/admin/finance', stage, reads: false, dark: false }
const DESK = { path: '/admin/finance/refunds', stage }
const LEDGER = { path: '/branch/finance/franchise-ledger', as: 'chongqing-finance', stage }

export const scenes: Scene[] = [
  { ...FRAME, path: '/branch/finance', as: 'chongqing-finance', note: 'profit', reads: true },
  { ...FRAME, note: 'withdraw', steps: tap('立即提现') },
  { ...FRAME, note: 'refunds-tab', steps: tab('退款审批') },
  { ...FRAME, note: 'final-review', steps: tab('后台提现终审') },
  { ...DESK, empty: true },
  { ...DESK, note: 'detail', steps: openRefunded },
  { ...DESK, path: '/branch/refunds', as: 'chongqing-finance', reads: false, dark: false },
  { path: '/admin/finance/franchise-ledger', stage, empty: true },
  LEDGER,
  { ...LEDGER, note: 'entries', steps: tap('记账流水') },
  { ...LEDGER, note: 'entry', steps: tap('人工记账') },
]
