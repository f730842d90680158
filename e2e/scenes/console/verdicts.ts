import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const stage = (levers: Levers) => levers.addBusyDays(undefined)

const REQUESTS = { path: '/admin/order-cancel-requests', stage }
const REVIEWS = { path: '/admin/reviews', stage }

const ofServices = (page: Page) => page.getByRole('tab', { name: '护理服务评价' }).click()

const openReview = (text: string) => async (page: Page) => {
  await ofServices(page)
  await page.getByRole('cell').getByText(text).first().click()
}

const decide = (page: Page) =>
  page.getByRole('cell').getByText('审核', { exact: true }).first().click()

async function openPhoto(page: Page) {
  await openReview('阿姨手脚麻利')(page)
  await tap('查看评价图片')(page)
}

export const scenes: Scene[] = [
  { ...REQUESTS, empty: true },
  { ...REQUESTS, note: 'deciding', dark: true, steps: decide },
  { ...REQUESTS, path: '/branch/order-cancel-requests?orderId=44', dark: false },
  { ...REVIEWS, empty: true, steps: ofServices },
  { ...REVIEWS, note: 'held', dark: true, steps: openReview('加微信') },
  { ...REVIEWS, note: 'photo', steps: openPhoto },
  {
    ...REVIEWS,
    path: '/branch/reviews',
    dark: false,
    steps: openReview('阿姨手脚麻利'),
    reads: false,
  },
]
