import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const stage = (levers: Levers) => levers.addWithdrawals(undefined)

const DESK = { path: '/admin/finance?highlightWid=6', stage }
const BOARD = { path: '/admin/finance/withdrawal-review', stage }

async function openPaid(page: Page) {
  await page
    .getByText(/ · 流水 /)
    .first()
    .click()
  await page.getByText('出纳打款').waitFor()
}

export const scenes: Scene[] = [
  { ...DESK, note: 'withdrawals', reads: true, dark: true },
  { ...DESK, note: 'mark-paid', steps: tap('标记已打款') },
  { ...DESK, note: 'timeline', steps: tap('查看审批时间线') },
  { ...BOARD, empty: true },
  { ...BOARD, note: 'detail', steps: openPaid },
  { path: '/admin/finance/reconcile', stage, empty: true },
  { path: '/admin/finance/records', stage, empty: true },
  ...['withdrawal-review', 'reconcile', 'records'].map((page) => ({
    path: `/branch/finance/${page}`,
    stage,
    dark: false,
    reads: false,
  })),
]
