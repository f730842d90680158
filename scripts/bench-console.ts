import type { Browser, BrowserContext, Page } from 'playwright-core'
import {
  againstEmpty,
  type Figure,
  GLANCE,
  launchInterpreter,
  measureGrowth,
  medianOfRuns,
  shown,
  take,
  type Urls,
  watch,
} from './bench-steps'
import { scriptKilobytes } from './first-script'

/** An office's line. */
const LINE = { offline: false, latency: 40, downloadThroughput: 1.25e6, uploadThroughput: 1.25e6 }

/** For each page a text that only its content has: no skeleton, no heading. */
const COCKPIT = '待办与告警'
const ORDERS = '详情'

/** A round through the menu from the orders: more pages than the frame keeps mounted. */
const WAY = [
  { name: 'rules', group: '订单与履约', tap: '调度规则', shows: '资质校验开关' },
  { name: 'catalogue', group: '服务与商城', tap: '服务目录定价', shows: '区块1' },
  { name: 'cockpit', group: '经营总览', tap: '经营驾驶舱', shows: COCKPIT },
  { name: 'orders', group: '订单与履约', tap: '订单调度', shows: ORDERS },
]
/** Menu clicks may take so many times the empty app's start, at the first and at the second time. */
const MENU_GOALS = { first: 0.75, second: 0.6 }
const RECORD = { tap: ORDERS, shows: '项目明细（快照）' }
/** The page's number changes together with its rows. */
const NEXT_PAGE = { tap: '下一页', shows: '2 / ' }

/** The largest editors: the buttons that open each on a stored record, and a field of it. */
const EDITORS = [
  { name: 'service item', path: '/admin/catalog', taps: ['区块1', '编辑'], field: '服务名称' },
  { name: 'course', path: '/admin/paid-content', taps: ['编辑'], field: '标题' },
]
const TYPED = 'abcdefghijklmno'

/** A computer that has never loaded the console, with a clerk's login. */
function newComputer(browser: Browser, origin: string, login: object) {
  const localStorage = [{ name: 'qinghe_auth_admin', value: JSON.stringify(login) }]
  return browser.newContext({
    viewport: { width: 1440, height: 900 },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    storageState: { cookies: [], origins: [{ origin, localStorage }] },
  })
}

/** Opens a site in a new tab. */
async function visit(computer: BrowserContext, url: string, awaited: string) {
  const page = await computer.newPage()
  const cdp = await computer.newCDPSession(page)
  await cdp.send('Network.enable')
  await cdp.send('Network.emulateNetworkConditions', LINE)
  const asked: string[] = []
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  await watch(page, awaited)
  await page.goto(url)
  await shown(page)
  return { page, cdp, asked: [...asked], seen: await page.evaluate(() => seen) }
}

const openOrders = (computer: BrowserContext, url: string) =>
  visit(computer, `${url}/admin/orders`, ORDERS)

/** Turns to the second page of all orders: those that the list opens on may fit on one. */
async function turnPage(page: Page, url: string) {
  await page.goto(`${url}/admin/orders?status=all`)
  await shown(page)
  await page.waitForTimeout(GLANCE)
  return take(page, NEXT_PAGE)
}

/** Types into an editor, and tells the longest time from a key to its painted letter. */
async function slowestKey(page: Page, url: string, editor: (typeof EDITORS)[number]) {
  await page.goto(url + editor.path)
  for (const name of editor.taps) await page.getByRole('button', { name }).first().click()
  const field = page.getByRole('dialog').getByRole('textbox', { name: editor.field }).first()
  await field.fill('')
  await page.waitForTimeout(GLANCE)
  await field.pressSequentially(TYPED, { delay: 150 })
  if ((await field.inputValue()) !== TYPED) throw new Error(`${editor.field} has lost keys`)
  await page.waitForFunction((count) => seen.keys.length >= count, TYPED.length)
  return page.evaluate((count) => Math.max(...seen.keys.slice(-count)), TYPED.length)
}

async function measureVisits(browser: Browser, urls: Urls, login: object): Promise<Figure[]> {
  const url = urls.app
  const computer = await newComputer(browser, url, login)
  const time = await againstEmpty((awaited) => visit(computer, urls.empty, awaited))
  const first = await openOrders(computer, url)
  const figures: Figure[] = [
    {
      name: 'First visit: script, KB as sent',
      value: scriptKilobytes(first.asked, 'consoles'),
      below: 600,
    },
    time('first', 'First visit: orders shown', Number(first.seen.shown), 2.6),
  ]
  for (const [round, below] of Object.entries(MENU_GOALS)) {
    for (const step of WAY) {
      await first.page.waitForTimeout(GLANCE)
      const value = await take(first.page, step)
      figures.push(time('next', `Menu, ${round} round: ${step.name}`, value, below))
    }
  }
  await first.page.waitForTimeout(GLANCE)
  const record = await take(first.page, RECORD)
  figures.push(time('next', 'First record opened', record, 0.6))
  await first.page.close()

  const { page, seen } = await openOrders(computer, url)
  figures.push(
    time('next', 'Return visit: orders shown', Number(seen.shown), 2.6),
    time('next', 'Next page of a list', await turnPage(page, url), 0.75),
  )
  for (const editor of EDITORS) {
    const value = await slowestKey(page, url, editor)
    figures.push(time('next', `Slowest key: ${editor.name} editor`, value, 0.1))
  }
  await computer.close()
  return figures
}

async function measureMemory(url: string, login: object) {
  const browser = await launchInterpreter()
  const computer = await newComputer(browser, url, login)
  const tab = await openOrders(computer, url)
  // The browser stops watching the line: it would keep every answer, and its memory would grow.
  await tab.cdp.send('Network.disable')
  const figures = await measureGrowth(tab, WAY, 'menu clicks')
  await browser.close()
  return figures
}

export const measureConsole = async (browser: Browser, urls: Urls, login: object) => [
  ...(await medianOfRuns(() => measureVisits(browser, urls, login))),
  ...(await measureMemory(urls.app, login)),
]
