import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const HQ = { path: '/admin/paid-content' }

const showInEditor = (text: string) => async (page: Page) => {
  await tap('编辑')(page)
  await page.getByText(text).evaluate((element) => element.scrollIntoView())
}

async function previewEdited(page: Page) {
  await tap('编辑')(page)
  await tap('保存并上架', '去预览并确认上架')(page)
}

export const scenes: Scene[] = [
  HQ,
  { ...HQ, note: 'new', steps: tap('新建课程') },
  { ...HQ, note: 'editor', dark: true, steps: tap('编辑') },
  { ...HQ, note: 'body', steps: showInEditor('课程简介（公众号正文）') },
  { ...HQ, note: 'materials', steps: showInEditor('海报 / 课件图片') },
  { ...HQ, note: 'gate', steps: tap('新建课程', '保存并上架') },
  { ...HQ, note: 'blocked', steps: tap('新建课程', '保存并上架', '去预览并确认上架') },
  { ...HQ, note: 'preview', dark: true, steps: previewEdited },
  { path: '/branch/paid-content' },
]
