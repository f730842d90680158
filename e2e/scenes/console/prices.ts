import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

function stage(levers: Levers) {
  const change = (id: number, changes: Record<string, unknown>) =>
    levers.changeRecord({ name: 'service_packages', id, changes })
  change(4, { status: 'off' })
  change(5, { city_ids: [2] })
}

const CATALOG = { path: '/admin/catalog', reads: false, dark: false }
const PACKAGES = { path: '/admin/packages', stage }
const CITY_PACKAGES = { path: '/branch/packages', stage }

async function inheritedTier(page: Page) {
  await tap('区块1', '区域定价')(page)
  await page.getByRole('button', { name: '四川省', exact: true }).click()
  await page.getByRole('switch', { name: '启用本级定制定价' }).click()
  await page.getByLabel('单次价格').fill('42')
  await tap('保存本级定价')(page)
  await page.getByRole('button', { name: '四川省 定制' }).waitFor()
  await tap('锦江区')(page)
}

async function priceLog(page: Page) {
  await inheritedTier(page)
  await page.keyboard.press('Escape')
  await tap('返回区块概览', '更多操作', '调价审计')(page)
}

export const scenes: Scene[] = [
  { ...CATALOG, note: 'city-pricing', steps: tap('更多操作', '城市维度调价窗口', '展开履约') },
  { ...CATALOG, note: 'tiers', dark: true, steps: inheritedTier },
  { ...CATALOG, note: 'price-log', steps: priceLog },
  { ...CATALOG, note: 'no-price-log', steps: tap('更多操作', '调价审计') },
  PACKAGES,
  { ...PACKAGES, note: 'editor', steps: tap('复制') },
  { ...CITY_PACKAGES, dark: false },
  { ...CITY_PACKAGES, note: 'price', steps: tap('本城套餐价') },
  { path: '/admin/travel-fees', empty: true },
  { path: '/branch/travel-fees', reads: false, dark: false },
]
