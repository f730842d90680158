import { type Scene, tap } from '../../screens/scene'

const path = '/admin/data-cleanup'

const ask: NonNullable<Scene['steps']> = async (page) => {
  await page.getByRole('checkbox', { name: '我已了解以上清空' }).click()
  await tap('执行重置')(page)
}

export const scenes: Scene[] = [{ path }, { path, note: 'question', steps: ask }]
