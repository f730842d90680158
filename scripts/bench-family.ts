import type { Browser, BrowserContext, Page } from 'playwright-core'
import { watchPage } from './bench-page'
import {
  type Figure,
  GLANCE,
  launchInterpreter,
  measureGrowth,
  medianOfRuns,
  shown,
  take,
} from './bench-steps'
import { FIRST_SCRIPT_LIMIT, scriptKilobytes } from './first-script'

/** How many times slower the phone is than this machine. */
const SLOWDOWN = 4
const LINE = { offline: false, latency: 150, downloadThroughput: 2e5, uploadThroughput: 1e5 }

/** How long a visitor looks at the home that has loaded, in ms. */
const LOOK = 5000

/** For each screen a text that only its content has: no skeleton, no heading. */
const HOME = '优选组合套餐'
const CATEGORY = '查看服务详情与告知'
const CHECKOUT = '已带入所选服务'

/** The way to a booking and back. A step without a name leads to no other screen. */
const WAY = [
  { name: 'home → category', tap: '居家生活照料', shows: CATEGORY },
  { tap: '分钟', shows: '清空已选' },
  { name: 'category → checkout', tap: '立即预约', shows: CHECKOUT },
  { name: 'checkout → category', tap: '返回', shows: CATEGORY },
  { name: 'category → home', tap: '返回', shows: HOME },
] as const

const newPhone = (browser: Browser) =>
  browser.newContext({
    viewport: { width: 390, height: 844 },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
  })

/** Opens the home in a new tab and looks at it for a while. */
async function visit(phone: BrowserContext, url: string, { slow = true } = {}) {
  const page = await phone.newPage()
  const cdp = await phone.newCDPSession(page)
  if (slow) {
    await cdp.send('Network.enable')
    await cdp.send('Network.emulateNetworkConditions', LINE)
    await cdp.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  }
  const asked: string[] = []
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  await page.addInitScript(watchPage, HOME)
  await page.goto(url)
  await shown(page)
  await page.waitForTimeout(slow ? LOOK : GLANCE)
  return { page, cdp, asked: [...asked], seen: await page.evaluate(() => seen) }
}

const loadFigures = (
  when: string,
  { seen }: Awaited<ReturnType<typeof visit>>,
  below: { paint: number; services: number },
) => [
  { name: `${when}: largest paint, ms`, value: seen.largestPaint, below: below.paint },
  // The largest paint may be a text that needs no answer of the backend.
  { name: `${when}: services shown, ms`, value: Number(seen.shown), below: below.services },
  { name: `${when}: blocking time, ms`, value: seen.blocking, below: 300 },
]

const logIn = (page: Page, login: object) =>
  page.evaluate((text) => localStorage.setItem('qinghe_auth_family', text), JSON.stringify(login))

/** A guest comes for the first time; later she returns, logged in, and goes to the checkout. */
async function measureVisits(browser: Browser, url: string, login: object): Promise<Figure[]> {
  const phone = await newPhone(browser)
  const first = await visit(phone, url)
  const figures: Figure[] = [
    {
      name: 'First visit: script, KB as sent',
      value: scriptKilobytes(first.asked),
      below: FIRST_SCRIPT_LIMIT,
    },
    { name: 'First visit: requests', value: first.asked.length },
    ...loadFigures('First visit', first, { paint: 3000, services: 6000 }),
    { name: `First visit: ${WAY[0].name}, ms`, value: await take(first.page, WAY[0]), below: 300 },
  ]
  await logIn(first.page, login)
  await first.page.close()
  // The home that she saw after logging in is the one that her phone remembers.
  await (await visit(phone, url, { slow: false })).page.close()

  const again = await visit(phone, url)
  figures.push(...loadFigures('Return visit', again, { paint: 1200, services: 2500 }))
  for (const step of WAY) {
    const value = await take(again.page, step)
    if ('name' in step) figures.push({ name: `Return visit: ${step.name}, ms`, value, below: 300 })
    await again.page.waitForTimeout(GLANCE)
  }
  await phone.close()
  return figures
}

async function measureMemory(url: string, login: object): Promise<Figure[]> {
  const browser = await launchInterpreter()
  const phone = await newPhone(browser)
  await logIn((await visit(phone, url, { slow: false })).page, login)
  const figures = await measureGrowth(await visit(phone, url, { slow: false }), WAY, 'navigations')
  await browser.close()
  return figures
}

export const measureFamily = async (browser: Browser, url: string, login: object) => [
  ...(await medianOfRuns(() => measureVisits(browser, url, login))),
  ...(await measureMemory(url, login)),
]
