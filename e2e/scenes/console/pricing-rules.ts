import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const PRICING = '/admin/finance/pricing'
const RATES = '/admin/city-platform-rates'

async function setRates(page: Page) {
  await page.getByRole('table').getByRole('button', { name: '设置' }).last().click()
  await page.getByRole('textbox', { name: '整体抽佣率' }).fill('12.5')
  await page.getByRole('textbox', { name: '家政单' }).fill('8')
}

export const scenes: Scene[] = [
  { path: PRICING },
  { path: PRICING, note: 'rows', steps: tap('新增周期规则', '新增阶梯') },
  { path: '/branch/finance/pricing', as: 'chongqing', reads: false, dark: false },
  { path: RATES },
  { path: RATES, note: 'types', steps: tap('分板块') },
  { path: RATES, note: 'editor', steps: setRates },
]
