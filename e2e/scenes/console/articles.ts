import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const ARTICLES = { path: '/admin/articles' }

const inRow = (page: Page, name: string) =>
  page.getByRole('row').filter({ hasText: '浴室里' }).getByRole('button', { name }).click()

const editing =
  (...names: string[]) =>
  async (page: Page) => {
    await inRow(page, '编辑')
    await tap(...names)(page)
  }

export const scenes: Scene[] = [
  ARTICLES,
  { path: '/branch/articles', as: 'chongqing', reads: false },
  { ...ARTICLES, note: 'figures', steps: (page) => inRow(page, '数据') },
  { ...ARTICLES, note: 'editing', dark: true, steps: editing() },
  { ...ARTICLES, note: 'live view', steps: editing('预览') },
  { ...ARTICLES, note: 'preview', steps: editing('整篇预览') },
  { path: '/branch/articles', note: 'new', steps: tap('新建文章') },
  { path: '/branch/articles', note: 'blocked', steps: tap('新建文章', '图片', '整篇预览') },
]
