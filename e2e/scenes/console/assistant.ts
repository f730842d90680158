import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const WORKBENCH = '/admin/ai-workbench'

const openFirst = (name: string) => (page: Page) =>
  page.getByRole('button', { name, exact: true }).first().click()

export const scenes: Scene[] = [
  { path: '/admin/ai-config' },
  { path: '/admin/ai-config', note: 'tested', steps: openFirst('测试连接') },
  { path: WORKBENCH, empty: true },
  { path: `${WORKBENCH}?tab=unanswered`, note: 'pool', reads: true },
  { path: `${WORKBENCH}?tab=unanswered`, note: 'answer', steps: openFirst('补答案 / 生成 FAQ') },
  { path: `${WORKBENCH}?tab=prompts`, note: 'prompts', reads: true },
  { path: `${WORKBENCH}?tab=stats`, note: 'statistics', reads: true },
  { path: `${WORKBENCH}?tab=faq`, note: 'faq', reads: true },
  { path: `${WORKBENCH}?tab=faq`, note: 'new faq', steps: tap('新增 FAQ') },
  { path: '/admin/ai-chat-detail?sessionId=7' },
  { path: '/branch/ai-workbench' },
  { path: '/branch/ai-workbench', note: 'transcript', steps: openFirst('查看') },
  { path: '/admin/knowledge' },
  { path: '/admin/knowledge', note: 'edit', steps: openFirst('编辑') },
  { path: '/branch/knowledge' },
]
