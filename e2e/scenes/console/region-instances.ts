import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const INSTANCES = { path: '/admin/regions' }
const TREE = { path: '/admin/regions/org-tree' }
const DEMO = { path: '/admin/region-demo' }

const create = (city: string) =>
  tap('新建实例', '请选择省 / 市', '地区选项 四川省', `地区选项 ${city}`)

async function revoke(page: Page) {
  await tap('撤销授权')(page)
  await page.getByTestId('dialog-host').getByRole('button', { name: '撤销授权' }).click()
  await page.getByText('已撤销', { exact: true }).waitFor()
}

export const scenes: Scene[] = [
  INSTANCES,
  { ...INSTANCES, note: 'new', dark: true, steps: create('绵阳市') },
  { ...INSTANCES, note: 'taken', steps: create('成都市') },
  { path: '/admin/regions?regionId=2', note: 'edit' },
  { ...INSTANCES, note: 'revoke', steps: tap('撤销授权') },
  { ...INSTANCES, note: 'revoked', steps: revoke },
  { path: '/branch/regions', as: 'hq', dark: false },
  TREE,
  { ...TREE, note: 'address', steps: tap('坐标：锦江区人民医院') },
  { ...TREE, note: 'centre', steps: tap('中心坐标：春熙路片区') },
  { path: '/branch/regions/org-tree', as: 'hq', dark: false },
  DEMO,
  {
    ...DEMO,
    note: 'picker',
    dark: true,
    steps: tap('请选择省 / 市 / 区县', '地区选项 四川省', '地区选项 成都市'),
  },
]
