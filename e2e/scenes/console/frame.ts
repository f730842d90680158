import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const tab = (name: string) => (page: Page) => page.getByRole('tab', { name }).click()

const LOGIN = { path: '/admin', as: null, reads: false, dark: false } as const
const HOME = { path: '/admin/appearance', reads: false } as const

export const scenes: Scene[] = [
  LOGIN,
  { ...LOGIN, note: 'QR code', steps: tab('微信扫码登录') },
  { ...LOGIN, path: '/branch?expired=1', note: 'password', steps: tab('账号密码登录') },
  { ...LOGIN, path: '/branch-register' },
  { ...LOGIN, path: '/branch-register', note: 'errors', steps: tap('提交申请') },
  HOME,
  { ...HOME, note: 'scope', dark: true, steps: tap('数据范围') },
  { ...HOME, note: 'colours', dark: true, steps: tap('外观') },
  { ...HOME, note: 'accounts', steps: tap('切换账号') },
  { ...HOME, note: 'denied', as: 'hq-cs' },
  { path: '/admin/finance/franchise-ledger', note: 'long menu', reads: false, dark: false },
  { path: '/branch/appearance', reads: false, dark: false },
  { path: '/branch/appearance?inspect=1', note: 'inspected', as: 'hq', dark: true },
]

export const redirects = ['/branch/payment-accounts', '/branch/platform-rate']
