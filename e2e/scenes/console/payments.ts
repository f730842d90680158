import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const ACCOUNTS = { path: '/admin/payment' }

const secondStep = (opener: string) => async (page: Page) => {
  await tap(opener, '发送验证码')(page)
  await page.getByPlaceholder('6位验证码').fill('123456')
  await tap('下一步')(page)
  await page.getByText('第 2 / 3 步').waitFor()
}

async function signing(page: Page) {
  await secondStep('编辑')(page)
  await tap('下一步')(page)
  await page.locator('canvas').waitFor()
}

export const scenes: Scene[] = [
  ACCOUNTS,
  { ...ACCOUNTS, note: 'details', steps: secondStep('添加收款账户') },
  { ...ACCOUNTS, note: 'signing', steps: signing },
  { ...ACCOUNTS, note: 'default', steps: tap('设为默认') },
  { ...ACCOUNTS, note: 'evidence', dark: true, steps: tap('筹备期一般户的详情与存证') },
  { ...ACCOUNTS, note: 'flows', steps: tap('交易流水') },
  { path: '/branch/payment', as: 'chongqing' },
  { path: '/admin/pay-channels' },
  { path: '/branch/pay-channels', as: 'chengdu-finance' },
]
