import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

/** Lets 王秀兰's first request wait again. */
function stage(levers: Levers) {
  const changes = { status: 'pending', moves: [], amount_cents: 20_000 }
  levers.changeRecord({ name: 'withdrawals', id: 1, changes })
  levers.playComplaint({ order_id: 1, type: 'late_early', content: '比约定时间晚到了二十分钟。' })
}

const LIST = { path: '/admin/caregivers', stage }
const FUNDS = { path: '/admin/caregivers?fundCgId=3', stage }
const DETAIL = { path: '/admin/caregivers/3', stage }

const toTab = (name: string) => (page: Page) => page.getByRole('tab', { name }).click()

async function reject(page: Page) {
  await toTab('流水与提现')(page)
  await tap('驳回')(page)
}

async function settle(page: Page) {
  await toTab('本期核对')(page)
  await tap('审核通过并同步财务')(page)
  await page.getByRole('button', { name: '确认', exact: true }).click()
  await page.getByText('1 条').waitFor()
}

export const scenes: Scene[] = [
  { ...LIST, empty: true },
  { ...LIST, note: 'ban', steps: tap('封禁') },
  { ...FUNDS, note: 'adjust' },
  { ...FUNDS, note: 'ledger', dark: true, steps: reject },
  { ...FUNDS, note: 'settle', steps: settle },
  { ...FUNDS, path: '/branch/caregivers?fundCgId=3', dark: false, reads: false },
  DETAIL,
  { ...DETAIL, note: 'orders', steps: tap('累计接单') },
  { ...DETAIL, note: 'ban', steps: tap('封禁账号') },
  { ...DETAIL, note: 'balance', steps: tap('余额调整') },
]
