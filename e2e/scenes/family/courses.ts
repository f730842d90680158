import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const course = (id: number) => `/family/video-content?id=${id}`
const TRIAL = course(4)

const buyYear = async (page: Page) => {
  await tap('立即开通')(page)
  await page.getByText('年卡 · 生效中').waitFor()
}
const closeChannels: Scene['stage'] = (levers) =>
  levers.changeRecord({ name: 'pay_channels', id: 1, changes: { enabled: false } })

export const scenes: Scene[] = [
  { path: '/family/video-list' },
  { path: TRIAL },
  { path: TRIAL, note: 'paywall', stage: closeChannels, steps: tap('购买 ¥19.90') },
  { path: TRIAL, note: 'plans', steps: tap('开通会员') },
  { path: course(3), note: 'members', reads: false, as: null },
  { path: course(1), note: 'free', reads: false },
  { path: course(99), note: 'gone', reads: false },
  { path: '/family/subscription' },
  { path: '/family/subscription', note: 'confirm', steps: tap('开通会员') },
  { path: '/family/subscription', note: 'member', stage: closeChannels, steps: buyYear },
]
