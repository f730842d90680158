import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const path = '/admin/catalog'

const inZone =
  (...buttons: string[]) =>
  async (page: Page) => {
    await page.getByRole('tab', { name: '家政服务管理' }).click()
    await tap(...buttons)(page)
  }

async function chooseSubType(page: Page) {
  await tap('区块2', '新增到本区块', '业务细分')(page)
  await page.getByRole('radio', { name: '专科护理' }).click()
}

export const scenes: Scene[] = [
  { path, note: 'editor', dark: true, steps: tap('区块1', '编辑') },
  { path, note: 'editor-templates', steps: chooseSubType },
  { path, note: 'editor-activity', steps: tap('区块7', '新增到本区块') },
  { path, note: 'editor-housekeeping', steps: inZone('+ 新增服务项') },
  { path: '/branch/catalog', note: 'editor', steps: tap('区块1', '编辑') },
  { path, note: 'zone', dark: true, steps: inZone('区块管理') },
  { path, note: 'zone-block', steps: inZone('区块管理', '+ 新增区块') },
  { path, note: 'zone-mount', steps: inZone('区块管理', '挂载') },
  { path, note: 'zone-subcategory', steps: inZone('编辑子分类') },
  { path: '/branch/catalog', note: 'zone', steps: inZone() },
  { path, note: 'carousel', steps: tap('区块8', '展开第 1 张') },
]
