import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const path = '/caregiver/study-course?taskId=2'

async function answerQuiz(page: Page) {
  await tap('压疮预防小测')(page)
  await page.getByText('提交测试').waitFor()
  for (const question of await page.getByLabel(/（[单多]选）$/).all()) {
    await question.locator('[aria-checked]').first().click()
  }
  await tap('提交测试')(page)
}

export const scenes: Scene[] = [
  { path },
  { path, note: 'film', steps: tap('翻身操作示范') },
  { path, note: 'article', steps: tap('皮肤观察要点', '完成学习') },
  { path, note: 'quiz', steps: tap('压疮预防小测') },
  { path, note: 'quiz result', steps: answerQuiz },
]
