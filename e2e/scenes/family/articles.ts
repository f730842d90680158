import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const ARTICLE = { path: '/family/article?id=2' }

const toComments = (page: Page) =>
  page.getByRole('button', { name: '回复晓雯' }).last().scrollIntoViewIfNeeded()

const takeOffline = (levers: Levers) =>
  levers.changeRecord({ name: 'articles', id: 1, changes: { status: 'offline' } })

async function reply(page: Page) {
  await tap('回复小唐')(page)
  await page.getByRole('textbox', { name: '评论' }).fill('可以装落地式的')
}

export const scenes: Scene[] = [
  { path: '/family/article-list' },
  ARTICLE,
  { ...ARTICLE, note: 'own comments under review', as: '13800000051', steps: toComments },
  { ...ARTICLE, note: 'replying', steps: reply },
  { ...ARTICLE, note: 'sharing', steps: tap('分享') },
  { ...ARTICLE, note: 'poster', steps: tap('分享', '生成海报') },
  { ...ARTICLE, note: 'a guest likes', as: null, steps: tap('点赞') },
  { path: '/family/article?id=7', note: 'not published' },
  { path: '/family/favorites', empty: true, stage: takeOffline },
  { path: '/family/history', empty: true, stage: takeOffline },
  { path: '/family/help', reads: false },
]
