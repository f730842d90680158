import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const ADS = { path: '/admin/ads' }
const BRANCH = { path: '/branch/ads', as: 'chongqing' }
const COMMENTS = { path: '/admin/comments' }

export const redirects = ['/admin/comment-management']

const edit = tap('编辑')

const queue = (page: Page) => page.getByRole('tab', { name: '加盟商广告审核' }).click()

/** Gives the first item another type. */
const retype =
  (name: string, ...buttons: string[]) =>
  async (page: Page) => {
    await edit(page)
    await page.getByRole('radio', { name }).first().click()
    await tap(...buttons)(page)
  }

export const scenes: Scene[] = [
  ADS,
  { ...ADS, note: 'queue', steps: queue },
  { ...ADS, note: 'reject', steps: (page) => queue(page).then(() => tap('驳回')(page)) },
  { ...ADS, note: 'editor', dark: true, steps: edit },
  { ...ADS, note: 'custom', steps: retype('自定义') },
  { ...ADS, note: 'articles', steps: retype('文章', '点击选择已发布文章') },
  { ...ADS, note: 'preview', dark: true, steps: tap('编辑', '预览') },
  { ...ADS, note: 'blocked', steps: retype('外部链接', '预览') },
  { ...BRANCH, reads: false, dark: false },
  { ...BRANCH, note: 'full', steps: tap('另存为本城', '添加内容项', '添加内容项') },
  { ...COMMENTS, empty: true },
  {
    ...COMMENTS,
    note: 'reject',
    steps: (page) => page.getByRole('button', { name: '驳回', exact: true }).first().click(),
  },
  { path: '/branch/comments', as: 'chongqing', reads: false, dark: false },
]
