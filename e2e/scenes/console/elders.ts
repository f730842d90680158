import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

type Step = (page: Page) => Promise<unknown>

const inTurn =
  (...steps: Step[]) =>
  async (page: Page) => {
    for (const step of steps) await step(page)
    // The next drawer's button comes to lie under the mouse.
    await page.mouse.move(0, 0)
  }

const inRow = (hasText: string, name: string) => (page: Page) =>
  page.getByRole('row').filter({ hasText }).getByRole('button', { name }).first().click()

const inTab = (name: string) => (page: Page) => page.getByRole('tab', { name }).click()

const searchElders = (page: Page) =>
  page.getByRole('dialog').getByRole('button', { name: '搜索' }).click()

function openApps(levers: Levers) {
  const accounts = levers.records('accounts') as { id: number; role?: string }[]
  const caregivers = accounts.filter(({ role }) => role === 'caregiver')
  for (const { id } of caregivers.slice(0, 3)) levers.playHeartbeat({ id })
}

const ASSESSMENTS = { path: '/admin/assessments' }
const ELDERS = { path: '/admin/elders' }
const PLANS = { path: '/admin/care-plans', stage: openApps }
const waiting = inRow('已提交', '详情')

export const scenes: Scene[] = [
  { ...ASSESSMENTS, empty: true },
  { path: '/admin/assessments?elderId=1&elderName=林国栋', note: 'one elder' },
  { ...ASSESSMENTS, note: 'waiting', steps: waiting },
  { ...ASSESSMENTS, note: 'conclusion', steps: inTurn(waiting, tap('录入正式评估结论')) },
  { ...ASSESSMENTS, note: 'reject', steps: inTurn(waiting, tap('驳回申请')) },
  { ...ELDERS, empty: true },
  { ...ELDERS, note: 'expired', steps: inRow('何素珍', '详情') },
  {
    path: '/branch/elders',
    note: 'masked',
    reads: false,
    dark: false,
    steps: inRow('林国栋', '详情'),
  },
  { ...PLANS, empty: true },
  { ...PLANS, note: 'new', steps: inTurn(tap('制定护理计划'), searchElders) },
  { ...PLANS, note: 'adjust', steps: inRow('林国栋', '调整') },
  { ...PLANS, note: 'detail', dark: true, steps: inRow('林国栋', '详情') },
  { ...PLANS, note: 'flags', reads: true, steps: inTab('目录标记') },
  { ...PLANS, note: 'rules', reads: true, steps: inTab('合规规则') },
  { ...PLANS, note: 'caregiver', steps: tap('王秀兰，在线详情') },
]
