import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const stage = (levers: Levers) => levers.addTwoMonths(undefined)

const openTab = (name: string) => (page: Page) => page.getByRole('tab', { name }).click()

const tab = (name: string, note: string): Scene => ({
  path: '/admin/finance',
  note,
  stage,
  reads: false,
  dark: false,
  steps: openTab(name),
})

async function openExportLog(page: Page) {
  await openTab('提现审批')(page)
  const saved = page.waitForEvent('download')
  await tap('营收月报')(page)
  await saved
  await tap('导出留痕')(page)
}

const EMPLOYEES = '/admin/finance/employee-settlements'

const openLines = (page: Page) => page.getByRole('button', { name: '查看逐单明细' }).last().click()

const asCity = { as: 'chongqing-finance', stage, reads: false, dark: false }

export const scenes: Scene[] = [
  tab('营收报表', 'revenue'),
  tab('订单对账', 'orders'),
  tab('分润结算单', 'splits'),
  tab('商城分账', 'mall'),
  { ...tab('提现审批', 'export log'), steps: openExportLog },
  { path: EMPLOYEES, stage, empty: true },
  { path: EMPLOYEES, note: 'lines', stage, steps: openLines },
  { path: '/branch/employee-settlements', ...asCity },
  { path: '/admin/finance/statements', stage, empty: true },
  { path: '/branch/finance/statements', ...asCity },
  { path: '/admin/finance/summary', stage },
  { path: '/branch/finance/summary', ...asCity },
]
