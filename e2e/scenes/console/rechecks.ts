import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const REVIEW = {
  path: '/admin/review',
  stage: (levers: Levers) => levers.addRecheckCases(undefined),
}

const inTab = (name: string, then?: (page: Page) => Promise<unknown>) => async (page: Page) => {
  await page.getByRole('tab', { name, exact: true }).click()
  await then?.(page)
}

const showDecided = (page: Page) => page.getByRole('radio', { name: '已审核' }).click()

async function askForRecheck(page: Page) {
  await page.getByRole('checkbox', { name: '选择' }).first().click()
  await tap('派发给 1 人')(page)
}

export const scenes: Scene[] = [
  { ...REVIEW, note: 'rechecks', reads: true, steps: inTab('活体认证审核') },
  { path: REVIEW.path, note: 'no rechecks', steps: inTab('活体认证审核') },
  { ...REVIEW, note: 'decided rechecks', steps: inTab('活体认证审核', showDecided) },
  { ...REVIEW, note: 'recheck video', steps: inTab('活体认证审核', tap('播放认证视频')) },
  { ...REVIEW, note: 'recheck rejection', steps: inTab('活体认证审核', tap('驳回')) },
  { ...REVIEW, note: 'recheck rules', reads: true, dark: true, steps: inTab('复检派发') },
  { ...REVIEW, note: 'recheck task', steps: inTab('复检派发', askForRecheck) },
  {
    path: REVIEW.path,
    note: 'settings',
    stage: (levers) => levers.addApplicants(undefined),
    reads: true,
    dark: true,
    steps: inTab('资质设置'),
  },
  { path: '/branch/review', note: 'settings', reads: true, steps: inTab('资质设置') },
]
