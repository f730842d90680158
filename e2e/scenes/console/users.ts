import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

function openApps(levers: Levers) {
  levers.addFamilies(undefined)
  const accounts = levers.records('accounts') as { id: number; phone?: string }[]
  const online = accounts.filter(({ phone = '' }) => /^(1360000290[135]|13800000001)$/.test(phone))
  for (const { id } of online) levers.playHeartbeat({ id })
}

const LIST = { path: '/admin/users', stage: openApps }
const DETAIL = { path: '/admin/users/1', stage: openApps }

async function revealPhone(page: Page) {
  await tap('沈嘉宁，在线详情', '查看完整')(page)
  await page.getByText('本次查看已记录').waitFor()
}

export const scenes: Scene[] = [
  { ...LIST, empty: true },
  { ...LIST, note: 'online user', steps: revealPhone },
  {
    ...LIST,
    path: '/branch/users',
    note: 'account',
    reads: false,
    dark: false,
    steps: (page) => page.getByText('宁宁').click(),
  },
  DETAIL,
  { ...DETAIL, note: 'ban', steps: tap('封禁账号') },
]
