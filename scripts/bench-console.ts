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
/** Menu clicks may take so long at the first and at the second time, in ms. */
const MENU_GOALS = { first: 197, second: 106 }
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

/** Opens the list of orders in a new tab. */
async function visit(computer: BrowserContext, url: string) {
  const page = await computer.newPage()
  const cdp = await computer.newCDPSession(page)
  await cdp.send('Network.enable')
  await cdp.send('Network.emulateNetworkConditions', LINE)
  const asked: string[] = []
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  await page.addInitScript(watchPage, ORDERS)
  await page.goto(`${url}/admin/orders`)
  await shown(page)
  return { page, cdp, asked: [...asked], value: await page.evaluate(() => Number(seen.shown)) }
}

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

async function measureVisits(browser: Browser, url: string, login: object): Promise<Figure[]> {
  const computer = await newComputer(browser, url, login)
  const first = await visit(computer, url)
  const figures: Figure[] = [
    {
      name: 'First visit: script, KB as sent',
      value: scriptKilobytes(first.asked, 'consoles'),
      below: 600,
    },
    { name: 'First visit: orders shown, ms', value: first.value, below: 1100 },
  ]
  for (const [time, below] of Object.entries(MENU_GOALS)) {
    for (const step of WAY) {
      await first.page.waitForTimeout(GLANCE)
      const value = await take(first.page, step)
      figures.push({ name: `Menu, ${time} round: ${step.name}, ms`, value, below })
    }
  }
  await first.page.waitForTimeout(GLANCE)
  const record = await take(first.page, RECORD)
  figures.push({ name: 'First record opened, ms', value: record, below: 180 })
  await first.page.close()

  const { page, value } = await visit(computer, url)
  figures.push({ name: 'Return visit: orders shown, ms', value, below: 650 })
  figures.push({ name: 'Next page of a list, ms', value: await turnPage(page, url), below: 170 })
  for (const editor of EDITORS) {
    const value = await slowestKey(page, url, editor)
    figures.push({ name: `Slowest key: ${editor.name} editor, ms`, value, below: 20 })
  }
  await computer.close()
  return figures
}

async function measureMemory(url: string, login: object) {
  const browser = await launchInterpreter()
  const computer = await newComputer(browser, url, login)
  const tab = await visit(computer, url)
  // The browser stops watching the line: it would keep every answer, and its memory would grow.
  await tab.cdp.send('Network.disable')
  const figures = await measureGrowth(tab, WAY, 'menu clicks')
  await browser.close()
  return figures
}

export const measureConsole = async (browser: Browser, url: string, login: object) => [
  ...(await medianOfRuns(() => measureVisits(browser, url, login))),
  ...(await measureMemory(url, login)),
]
