import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const PROVIDERS = '/admin/hk-providers'

const inTab =
  (name: string, ...buttons: string[]) =>
  async (page: Page) => {
    await page.getByRole('tab', { name }).click()
    await tap(...buttons)(page)
  }

const review = (page: Page) => page.getByRole('row').getByRole('button', { name: '审核' }).click()

export const scenes: Scene[] = [
  { path: '/admin/hk-staff', empty: true },
  { path: '/admin/hk-staff', note: 'edit', steps: tap('编辑') },
  { path: '/branch/hk-staff', note: 'new', reads: false, dark: false, steps: tap('新增人员') },
  { path: PROVIDERS },
  { path: PROVIDERS, note: 'review', steps: review },
  { path: PROVIDERS, note: 'licence', steps: tap('查看营业执照') },
  { path: PROVIDERS, note: 'providers', steps: inTab('服务商') },
  { path: PROVIDERS, note: 'new provider', steps: inTab('服务商', '手动新增服务商') },
  { path: PROVIDERS, note: 'binding', steps: inTab('服务商', '关联服务项') },
  { path: PROVIDERS, note: 'housekeepers', dark: true, steps: inTab('服务人员') },
  { path: PROVIDERS, note: 'housekeeper', steps: inTab('服务人员', '编辑') },
]
