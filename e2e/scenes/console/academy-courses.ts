import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const panel = (note: string, tab: string, ...buttons: string[]): Scene => ({
  path: '/admin/review',
  note,
  reads: buttons.length === 0,
  async steps(page: Page) {
    await page.getByRole('tab', { name: '考核学堂' }).click()
    await page.getByRole('tab', { name: tab }).click()
    await tap(...buttons)(page)
  },
})

export const scenes: Scene[] = [
  panel('resources', '资源库'),
  panel('resource editor', '资源库', '编辑'),
  panel('resource preview', '资源库', '预览'),
  panel('study courses', '课程管理'),
  panel('study course editor', '课程管理', '编辑'),
  panel('study course chapters', '课程管理', '编辑', '添加章节'),
  { ...panel('study monitor', '学习监控'), dark: true },
  panel('study members', '学习监控', '明细'),
  panel('study certificates', '学习监控', '合格证'),
  panel('learning modules', '学习管理'),
  panel('learning module editor', '学习管理', '+ 新增'),
]
