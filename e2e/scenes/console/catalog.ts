import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

function stage(levers: Levers) {
  const items = levers.records('catalog_items') as { id: number; name?: string }[]
  const change = (name: string, changes: Record<string, unknown>) => {
    const { id } = items.find((item) => item.name === name)!
    levers.changeRecord({ name: 'catalog_items', id, changes })
  }
  change('吞咽观察', { status: 'off' })
  change('如厕协助', { city_ids: [] })
  change('喂食喂水', { fulfill_base_cap: 20, fulfill_night_cap: 40, fulfill_holiday_cap: 50 })
}

const HQ = { path: '/admin/catalog', stage }
const CITY = { path: '/branch/catalog', stage }

const tab = (name: string) => (page: Page) => page.getByRole('tab', { name }).click()

async function deleteBooked(page: Page) {
  await tap('区块3')(page)
  await page.getByPlaceholder('搜索本区块服务名称').fill('肌力训练')
  await tap('删除')(page)
}

export const scenes: Scene[] = [
  HQ,
  { ...HQ, note: 'menu', steps: tap('查看说明', '更多操作') },
  { ...HQ, note: 'items', dark: true, steps: tap('区块1') },
  { ...HQ, note: 'consult-block', steps: tap('区块6') },
  { ...HQ, note: 'housekeeping-block', steps: tap('区块8') },
  { ...HQ, note: 'delete', steps: deleteBooked },
  { ...HQ, note: 'batch', steps: tap('更多操作', '批量授权城市') },
  { ...HQ, note: 'addons', steps: tab('加价&履约模板') },
  { ...HQ, note: 'consult', steps: tab('居间业务') },
  { ...HQ, note: 'consult-cities', steps: tap('区块6', '适用城市') },
  { ...CITY, dark: false },
  { ...CITY, note: 'items', steps: tap('区块1') },
]
