import { writeFileSync } from 'node:fs'
import { createBackend } from '@backend/backend'
import type { Browser, Page } from 'playwright-core'
import { launchBrowser } from '../e2e/browser'
import { buildWeb } from './build'
import { main, Stop } from './command'
import { serveApps } from './serving'

const RUNS = 5
const MAX_SCRIPT_KB = 450

/** A slow phone on a slow line. */
const SLOWDOWN = 4
const LINE = { offline: false, latency: 150, downloadThroughput: 2e5, uploadThroughput: 1e5 }

/**
 * The way to a booking. Where the screen shows the text to tap it is tapped, else the path is
 * opened in the running app; the result names which it was.
 */
const WAY = [{ path: '/family/category', tap: '居家生活照料' }, { path: '/family/booking' }]

interface Seen {
  largestPaint: number
  blocking: number
  changed: number
  tapped: number
}

/** Runs in the page before the app: notes what a person there would notice. */
function watchPage() {
  const seen: Seen = { largestPaint: 0, blocking: 0, changed: 0, tapped: 0 }
  Object.assign(window, { seen })
  // The start text of the page would pass for the largest paint before the app shows anything.
  const sheet = new CSSStyleSheet()
  sheet.replaceSync('#start { display: none }')
  document.adoptedStyleSheets = [sheet]

  new PerformanceObserver((list) => {
    for (const { startTime } of list.getEntries()) seen.largestPaint = startTime
  }).observe({ type: 'largest-contentful-paint', buffered: true })
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) seen.blocking += duration - 50
  }).observe({ type: 'longtask', buffered: true })
  new MutationObserver(() => {
    seen.changed = performance.now()
  }).observe(document, { childList: true, characterData: true, subtree: true })
  addEventListener('pointerdown', (event) => {
    seen.tapped = event.timeStamp
  })
}

/** Opens the app as a new visitor on a phone. */
async function visit(browser: Browser, url: string, { slow = false } = {}) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
  })
  const page = await context.newPage()
  const cdp = await context.newCDPSession(page)
  await cdp.send('Network.enable')
  if (slow) {
    await cdp.send('Network.emulateNetworkConditions', LINE)
    await cdp.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  }

  const scripts = new Set<string>()
  const traffic = { requests: 0, open: 0, scriptBytes: 0 }
  cdp.on('Network.requestWillBeSent', ({ requestId, type }) => {
    if (type === 'Script') scripts.add(requestId)
    traffic.requests++
    traffic.open++
  })
  cdp.on('Network.loadingFailed', () => traffic.open--)
  cdp.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    traffic.open--
    if (scripts.has(requestId)) traffic.scriptBytes += encodedDataLength
  })

  /** Waits for the end of all loading and changing, and tells what was seen until then. */
  const settle = async () => {
    const latest = Date.now() + 60_000
    for (let quiet = 0; quiet < 10; quiet++) {
      if (Date.now() > latest) throw new Stop(`${page.url()} does not come to rest.`)
      await page.waitForTimeout(100)
      const isQuiet = await page.evaluate(
        () => performance.now() - (window as unknown as { seen: Seen }).seen.changed > 1000,
      )
      if (traffic.open > 0 || !isQuiet) quiet = -1
    }
    return page.evaluate(() => (window as unknown as { seen: Seen }).seen)
  }

  await page.addInitScript(watchPage)
  await page.goto(url)
  return { page, cdp, traffic, settle, leave: () => context.close() }
}

/** Opens a path in the running app, as the browser's back and forward buttons do. */
const openPath = (page: Page, path: string) =>
  page.evaluate((to) => {
    ;(window as unknown as { seen: Seen }).seen.tapped = performance.now()
    history.pushState(null, '', to)
    dispatchEvent(new PopStateEvent('popstate'))
  }, path)

async function measureVisit(browser: Browser, url: string) {
  const { page, traffic, settle, leave } = await visit(browser, url, { slow: true })
  const { largestPaint, blocking } = await settle()
  const result: Record<string, number> = {
    'Script, KB (gzip)': traffic.scriptBytes / 1000,
    Requests: traffic.requests,
    'Largest paint, ms': largestPaint,
    'Blocking time, ms': blocking,
  }
  for (const { path, tap } of WAY) {
    const link = tap && page.getByText(tap, { exact: true }).first()
    const canTap = link && (await link.isVisible())
    await (canTap ? link.click() : openPath(page, path))
    const { tapped, changed } = await settle()
    if (new URL(page.url()).pathname !== path) throw new Stop(`${path} did not open.`)
    result[`${canTap ? `Tap on ${tap}` : 'Opened'} → ${path}, ms`] = changed - tapped
  }
  await leave()
  return result
}

async function measureMemory(browser: Browser, url: string) {
  const { page, cdp, settle, leave } = await visit(browser, url)
  await settle()
  const usedAfter = async (navigations: number) => {
    for (let at = 0; at < navigations; at++) {
      const path = ['/family/category', '/family/booking', '/'][at % 3] ?? '/'
      await openPath(page, path)
      await page.waitForFunction(() => {
        const { changed, tapped } = (window as unknown as { seen: Seen }).seen
        return changed > tapped
      })
    }
    await settle()
    await cdp.send('HeapProfiler.collectGarbage')
    return (await cdp.send('Runtime.getHeapUsage')).usedSize / 1e6
  }
  const few = await usedAfter(21)
  const many = await usedAfter(180)
  await leave()
  return { 'Memory after 21 navigations, MB': few, 'Memory after 201 navigations, MB': many }
}

const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1] ?? Number.NaN

main(async () => {
  await buildWeb(console.log)
  const backend = createBackend()
  const { urls, close } = await serveApps(backend)
  const browser = await launchBrowser()

  const runs: Record<string, number>[] = []
  for (let run = 1; run <= RUNS; run++) {
    console.log(`First visit ${run} of ${RUNS} …`)
    runs.push(await measureVisit(browser, urls.family))
  }
  console.log('Memory …')
  const results: Record<string, number> = {}
  for (const name of Object.keys(runs[0] ?? {})) {
    results[name] = median(runs.map((run) => run[name] ?? Number.NaN))
  }
  Object.assign(results, await measureMemory(browser, urls.family))
  await browser.close()
  close()
  backend.close()

  for (const [name, value] of Object.entries(results)) results[name] = Math.round(value * 10) / 10
  const width = Math.max(...Object.keys(results).map((name) => name.length))
  console.log(
    `\nFamily home, processor slowed ${SLOWDOWN} times, 1.6 Mbit/s and 150 ms, median of ${RUNS}:\n`,
  )
  for (const [name, value] of Object.entries(results)) {
    console.log(`  ${name.padEnd(width)}  ${String(value).padStart(8)}`)
  }
  const json = JSON.stringify(results, null, 2)
  writeFileSync('dist/bench.json', `${json}\n`)
  console.log(`\n${json}`)
  const script = results['Script, KB (gzip)'] ?? Number.NaN
  if (!(script < MAX_SCRIPT_KB)) {
    throw new Stop(
      `The first load brings ${script} KB of script: it must stay below ${MAX_SCRIPT_KB} KB.`,
    )
  }
})
