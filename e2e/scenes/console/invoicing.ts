import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const stage = (levers: Levers) => levers.addInvoices(undefined)

const INVOICES = { path: '/admin/finance/invoices', stage }
const INPUT = { path: '/admin/finance/input-invoices', stage }
const CERTIFICATES = { path: '/admin/finance/tax-certificates', stage }
const IN_CITY = { as: 'chengdu-finance', stage, reads: false, dark: false }

const tickOne = (page: Page) => page.getByRole('checkbox').first().click()
const openRequests = (page: Page) => page.getByRole('tab', { name: '已开票' }).click()

async function issue(page: Page) {
  await openRequests(page)
  await tap('回填发票号')(page)
}

async function searchCaregiver(page: Page) {
  await tap('登记完税凭证')(page)
  await page.getByPlaceholder('搜索护理员姓名 / 手机号').fill('1380000014')
}

export const scenes: Scene[] = [
  { ...INVOICES, empty: true },
  { ...INVOICES, note: 'requests', steps: openRequests },
  { ...INVOICES, note: 'issue', steps: issue },
  { ...IN_CITY, path: '/branch/finance/invoices', steps: tickOne },
  { ...INPUT, empty: true },
  { ...IN_CITY, path: '/branch/finance/input-invoices', steps: tap('编辑') },
  { ...CERTIFICATES, empty: true },
  { ...IN_CITY, path: '/branch/finance/tax-certificates', steps: searchCaregiver },
]
