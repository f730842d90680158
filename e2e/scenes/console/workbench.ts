import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const WORKBENCH = {
  path: '/admin/review',
  stage: (levers: Levers) => levers.addApplicants(undefined),
}

type Step = (page: Page) => Promise<unknown>

const inTurn =
  (...steps: Step[]): Step =>
  async (page) => {
    for (const step of steps) await step(page)
  }

const pick =
  (role: 'tab' | 'radio' | 'checkbox', name: string): Step =>
  (page) =>
    page.getByRole(role, { name }).first().click()

const submitted = pick('radio', '刚提交')
const ticked = inTurn(submitted, pick('checkbox', '选择'))
const papers = inTurn(submitted, tap('审阅'))
const institutions = pick('tab', '医院资质')

export const scenes: Scene[] = [
  { ...WORKBENCH, empty: true },
  { ...WORKBENCH, note: 'submitted', steps: ticked },
  { ...WORKBENCH, note: 'batch-reject', steps: inTurn(ticked, tap('批量驳回')) },
  { ...WORKBENCH, note: 'papers', dark: true, steps: papers },
  {
    ...WORKBENCH,
    note: 'certificates',
    steps: inTurn(papers, (page) => page.getByText('暂无考核记录').scrollIntoViewIfNeeded()),
  },
  { ...WORKBENCH, note: 'decided', steps: inTurn(pick('radio', '已驳回'), tap('审阅')) },
  { ...WORKBENCH, note: 'ban', steps: inTurn(papers, tap('封禁账号')) },
  { ...WORKBENCH, note: 'materials', steps: tap('查看材料 4', '放大') },
  { ...WORKBENCH, note: 'expiring', reads: true, steps: pick('tab', '证书到期预警') },
  { ...WORKBENCH, note: 'institutions', reads: true, steps: institutions },
  { ...WORKBENCH, note: 'institution-reject', steps: inTurn(institutions, tap('驳回')) },
]
