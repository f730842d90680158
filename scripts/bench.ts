import { writeFileSync } from 'node:fs'
import { createBackend } from '@backend/backend'
import type { Browser, BrowserContext, Page } from 'playwright-core'
import { launchBrowser } from '../e2e/browser'
import { watchPage } from './bench-page'
import { buildWeb } from './build'
import { main, Stop } from './command'
import { FIRST_SCRIPT_LIMIT, scriptKilobytes } from './first-script'
import { serveApps } from './serving'

const RUNS = 5

/** A slow phone on a slow line. */
const SLOWDOWN = 4
const LINE = { offline: false, latency: 150, downloadThroughput: 2e5, uploadThroughput: 1e5 }

/** How long a visitor looks at the home that has loaded, and at any other screen, in ms. */
const LOOK = 5000
const GLANCE = 1500

const FAMILY = { role: 'family', phone: '13800000001' } as const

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

/** An office: its line, a text that only the list of orders has, and the way through the menu. */
const OFFICE_LINE = { ...LINE, latency: 40, downloadThroughput: 1.25e6, uploadThroughput: 1.25e6 }
const ORDERS = '手动派单'
const MENU_WAY = [
  { name: 'menu, new page', tap: '调度规则', shows: '资质校验开关' },
  { name: 'menu, known page', tap: '订单调度', shows: ORDERS },
]

type Step = { tap: string; shows: string }

/** A figure, and the target that it has to stay below. */
type Figure = { name: string; value: number; below?: number }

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

const shown = (page: Page) =>
  page
    .waitForFunction(() => seen.shown, null, { polling: 50 })
    .catch(() => {
      throw new Stop(`${page.url()} does not show its content.`)
    })

/** Takes a step, and tells how long it was from the finger's touch to the painted content. */
async function take(page: Page, step: Step) {
  const { x, y, width, height } = await page.evaluate(({ tap, shows }) => {
    Object.assign(seen, { awaited: shows, shown: undefined })
    const target = showing(tap)
    if (!target) throw new Error(`Nothing says ${tap}`)
    return target.getBoundingClientRect().toJSON()
  }, step)
  await page.mouse.click(x + width / 2, y + height / 2)
  await shown(page)
  return page.evaluate(() => Number(seen.shown) - seen.tapped)
}

const loadFigures = (when: string, { seen }: Awaited<ReturnType<typeof visit>>, below: number) => [
  { name: `${when}: largest paint, ms`, value: seen.largestPaint, below },
  // The largest paint may be a text that needs no answer of the backend.
  { name: `${when}: services shown, ms`, value: Number(seen.shown), below },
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
      name: 'First visit: script, KB (gzip)',
      value: scriptKilobytes(first.asked),
      below: FIRST_SCRIPT_LIMIT,
    },
    { name: 'First visit: requests', value: first.asked.length },
    ...loadFigures('First visit', first, 6000),
    { name: `First visit: ${WAY[0].name}, ms`, value: await take(first.page, WAY[0]), below: 300 },
  ]
  await logIn(first.page, login)
  await first.page.close()
  // The home that she saw after logging in is the one that her phone remembers.
  await (await visit(phone, url, { slow: false })).page.close()

  const again = await visit(phone, url)
  figures.push(...loadFigures('Return visit', again, 2500))
  for (const step of WAY) {
    const value = await take(again.page, step)
    if ('name' in step) figures.push({ name: `Return visit: ${step.name}, ms`, value, below: 300 })
    await again.page.waitForTimeout(GLANCE)
  }
  await phone.close()
  return figures
}

async function measureMemory(browser: Browser, url: string, login: object): Promise<Figure[]> {
  const phone = await newPhone(browser)
  await logIn((await visit(phone, url, { slow: false })).page, login)
  const { page, cdp } = await visit(phone, url, { slow: false })
  const after = async (navigations: number) => {
    for (let done = 0; done < navigations; done += WAY.filter((step) => 'name' in step).length) {
      for (const step of WAY) await take(page, step)
    }
    await page.waitForTimeout(GLANCE)
    await cdp.send('HeapProfiler.collectGarbage')
    const { usedSize } = await cdp.send('Runtime.getHeapUsage')
    return { megabytes: usedSize / 1e6, ...(await cdp.send('Memory.getDOMCounters')) }
  }
  // At first the engine fills its memory with faster code for what runs often.
  const before = await after(100)
  const then = await after(200)
  await phone.close()
  return [
    { name: 'Memory after 100 navigations, MB', value: before.megabytes },
    // Room for what the engine does by itself, not for a screen that stays behind on each round.
    { name: '200 more: growth, MB', value: then.megabytes - before.megabytes, below: 1 },
    { name: '200 more: growth, DOM nodes', value: then.nodes - before.nodes, below: 50 },
  ]
}

/** A clerk, who is logged in, opens the orders on a computer that has never loaded the console. */
async function measureConsole(browser: Browser, url: string, login: object): Promise<Figure[]> {
  const localStorage = [{ name: 'qinghe_auth_admin', value: JSON.stringify(login) }]
  const computer = await browser.newContext({
    viewport: { width: 1440, height: 900 },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    storageState: { cookies: [], origins: [{ origin: url, localStorage }] },
  })
  const page = await computer.newPage()
  const cdp = await computer.newCDPSession(page)
  await cdp.send('Network.enable')
  await cdp.send('Network.emulateNetworkConditions', OFFICE_LINE)
  await page.addInitScript(watchPage, ORDERS)
  await page.goto(`${url}/admin/orders`)
  await shown(page)
  const value = await page.evaluate(() => Number(seen.shown))
  const figures = [{ name: 'Console: first visit, ms', value, below: 2500 }]
  for (const step of MENU_WAY) {
    await page.waitForTimeout(GLANCE)
    figures.push({ name: `Console: ${step.name}, ms`, value: await take(page, step), below: 200 })
  }
  await computer.close()
  return figures
}

const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1] ?? Number.NaN

const isMissed = ({ value, below }: Figure) => below !== undefined && !(value < below)

function line(figure: Figure) {
  const { name, value, below } = figure
  const verdict = `below ${String(below).padStart(4)}  ${isMissed(figure) ? 'MISSED' : 'met'}`
  const amount = value.toFixed(/[KM]B/.test(name) ? 1 : 0)
  return `  ${name.padEnd(40)}${amount.padStart(7)}   ${below ? verdict : ''}`.trimEnd()
}

main(async () => {
  await buildWeb(console.log)
  const backend = createBackend({ levers: true })
  const login = backend.levers.signIn(FAMILY)
  const clerk = backend.levers.signIn({ username: 'hq' })
  const { urls, close } = await serveApps(backend)
  const browser = await launchBrowser()

  const runs: Figure[] = []
  for (let run = 1; run <= RUNS; run++) {
    console.log(`Visits ${run} of ${RUNS} …`)
    runs.push(...(await measureVisits(browser, urls.family, login)))
    runs.push(...(await measureConsole(browser, urls.consoles, clerk)))
  }
  const figures = runs.slice(0, runs.length / RUNS).map((figure) => ({
    ...figure,
    value: median(runs.filter(({ name }) => name === figure.name).map(({ value }) => value)),
  }))
  console.log('Memory …')
  figures.push(...(await measureMemory(browser, urls.family, login)))
  await browser.close()
  close()
  backend.close()

  console.log(`\nFamily app: processor slowed ${SLOWDOWN} times, 1.6 Mbit/s and 150 ms.`)
  console.log(`Console: processor as it is, 10 Mbit/s and 40 ms. Median of ${RUNS}:\n`)
  console.log(figures.map(line).join('\n'))
  writeFileSync('dist/bench.json', `${JSON.stringify(figures, null, 2)}\n`)
  const missed = figures.filter(isMissed).length
  if (missed > 0)
    throw new Stop(`\nTargets missed: ${missed}. Times count on a quiet machine only.`)
  console.log('\nEvery target is met.')
})
