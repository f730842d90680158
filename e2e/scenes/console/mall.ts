import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const HQ = { path: '/admin/mall' }
const CITY = { path: '/branch/mall' }

const inTab = (name: string, then?: (page: Page) => Promise<unknown>) => async (page: Page) => {
  await page.getByRole('tab', { name }).click()
  await then?.(page)
}

const onProduct = (hasText: string, name: string) =>
  inTab('商品管理', (page) =>
    page.getByRole('row').filter({ hasText }).getByRole('button', { name, exact: true }).click(),
  )

const showInEditor = (product: string, text: string) => async (page: Page) => {
  await onProduct(product, '编辑')(page)
  await page.getByText(text).evaluate((element) => element.scrollIntoView())
}

async function openRejectedLog(page: Page) {
  await page.getByRole('radio', { name: '已驳回' }).click()
  await page.getByText('家用雾化器').waitFor()
  await tap('审核记录')(page)
}

export const scenes: Scene[] = [
  { ...HQ, empty: true },
  { ...HQ, note: 'products', reads: true, dark: true, steps: inTab('商品管理') },
  { ...HQ, note: 'categories', steps: inTab('商品管理', tap('展开')) },
  { ...HQ, note: 'category', steps: inTab('商品管理', tap('＋ 新增类目')) },
  { ...HQ, note: 'skus', dark: true, steps: showInEditor('医用检查手套', '第二步：填写商品信息') },
  { ...HQ, note: 'qualifications', steps: showInEditor('血糖仪套装', '第三步：上传经营资质') },
  { ...HQ, note: 'cities', steps: onProduct('医用检查手套', '城市售卖配置') },
  { ...HQ, note: 'review', steps: inTab('商品资质审核') },
  { ...HQ, note: 'reject', steps: inTab('商品资质审核', tap('驳回上架')) },
  { ...HQ, note: 'log', steps: inTab('商品资质审核', openRejectedLog) },
  { ...CITY, note: 'ship', reads: false, steps: tap('发货') },
  { ...CITY, note: 'products', steps: inTab('商品管理') },
  { ...CITY, note: 'new', steps: inTab('商品管理', tap('+ 上架新商品（先选经营类目）')) },
  { ...CITY, note: 'price', steps: onProduct('医用检查手套', '本城售价') },
]
