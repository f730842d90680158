import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

/** A tab of the academy, and the buttons that are pressed in it. */
const scene = (note: string, tab: string, ...buttons: string[]): Scene => ({
  path: '/admin/review',
  note: `academy ${note}`,
  reads: buttons.length === 0,
  dark: note === 'question',
  async steps(page: Page) {
    for (const name of ['考核学堂', tab]) await page.getByRole('tab', { name }).click()
    await tap(...buttons)(page)
  },
})

export const scenes: Scene[] = [
  scene('questions', '题库管理'),
  scene('question', '题库管理', '编辑'),
  scene('categories', '题库管理', '编辑', '选择 / 管理'),
  scene('papers', '试卷管理'),
  scene('random paper', '试卷管理', '编辑'),
  scene('question picker', '试卷管理', '+ 新增试卷', '从题库挑题'),
  scene('paper preview', '试卷管理', '预览'),
  scene('exam records', '考试记录'),
  scene('score', '考试记录', '评分'),
  scene('tasks', '任务管理'),
  scene('task', '任务管理', '新建任务'),
  scene('task tags', '任务管理', '新建任务', '按护工标签'),
  scene('task records', '任务管理', '详情'),
]
