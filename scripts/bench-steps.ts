import type { CDPSession, Page } from 'playwright-core'
import { launchBrowser } from '../e2e/browser'
import { type Seen, watchPage } from './bench-page'
import { Stop } from './command'

/**
 * A figure, and the target that it has to stay below. Machines differ: a time is held against what
 * the machine needed in the same run for something plain, and `times` tells how often it holds that.
 */
export type Figure = { name: string; value: number; times?: number; below?: number }

/** Where the measured app is served, and the empty one. */
export type Urls = Record<'app' | 'empty', string>

/** `group` is what has to be unfolded first, where `tap` is not to be seen. */
type Step = { tap: string; shows: string; group?: string }

export const RUNS = 5

/** How long somebody looks at a screen before the next step, in ms. */
export const GLANCE = 1500

export const median = (values: number[]) =>
  values.sort((a, b) => a - b)[values.length >> 1] ?? Number.NaN

/** Measures several times: of each figure the middle value counts. */
export async function medianOfRuns(measure: () => Promise<Figure[]>): Promise<Figure[]> {
  const runs: Figure[] = []
  for (let run = 1; run <= RUNS; run++) {
    console.log(`  run ${run} of ${RUNS}`)
    runs.push(...(await measure()))
  }
  return runs.slice(0, runs.length / RUNS).map((figure) => {
    const all = runs.filter(({ name }) => name === figure.name)
    return {
      ...figure,
      value: median(all.map(({ value }) => value)),
      ...(figure.times && { times: median(all.map(({ times = 0 }) => times)) }),
    }
  })
}

/** What the empty app shows. */
const EMPTY = '空白页'

/**
 * Looks twice at the empty app, and tells how to hold times against it: against its first start
 * what comes over the line, against its next one what the machine does alone.
 */
export async function againstEmpty(
  visit: (awaited: string) => Promise<{ page: Page; seen: Seen }>,
) {
  const start = async () => {
    const { page, seen } = await visit(EMPTY)
    await page.close()
    return Number(seen.shown)
  }
  const starts = { first: await start(), next: await start() }
  return (when: keyof typeof starts, name: string, value: number, below?: number): Figure => ({
    name: `${name}, ms`,
    value,
    times: value / starts[when],
    below,
  })
}

/** Watches for a text from the page's start on. */
export async function watch(page: Page, awaited: string) {
  await page.addInitScript(watchPage, awaited)
}

export const shown = (page: Page) =>
  page
    .waitForFunction(() => seen.shown, null, { polling: 50 })
    .catch(() => {
      throw new Stop(`${page.url()} does not show its content.`)
    })

/** Takes a step, and tells how long it was from the finger's touch to the painted content. */
export async function take(page: Page, step: Step) {
  if (step.group && (await page.evaluate((tap) => !showing(tap), step.tap))) {
    await take(page, { tap: step.group, shows: step.tap })
    await page.waitForTimeout(GLANCE)
  }
  const { x, y, width, height } = await page.evaluate(({ tap, shows }) => {
    Object.assign(seen, { awaited: shows, shown: undefined })
    const target = showing(tap)
    if (!target) throw new Error(`Nothing says ${tap}`)
    target.scrollIntoView({ block: 'nearest' })
    return target.getBoundingClientRect().toJSON()
  }, step)
  await page.mouse.click(x + width / 2, y + height / 2)
  await shown(page)
  return page.evaluate(() => Number(seen.shown) - seen.tapped)
}

/**
 * The engine compiles what runs often and keeps it, for hours ever more. Without its compilers,
 * only what the pages leave behind is measured.
 */
export const launchInterpreter = () =>
  launchBrowser(['--js-flags=--no-opt --no-maglev --no-sparkplug'])

/** What stays in memory of a way that is walked again and again; `steps` names them. */
export async function measureGrowth(
  { page, cdp }: { page: Page; cdp: CDPSession },
  way: readonly (Step & { name?: string })[],
  steps: string,
): Promise<Figure[]> {
  const after = async (count: number) => {
    for (let done = 0; done < count; done += way.filter(({ name }) => name).length) {
      for (const step of way) await take(page, step)
    }
    await page.waitForTimeout(GLANCE)
    await cdp.send('HeapProfiler.collectGarbage')
    const { usedSize } = await cdp.send('Runtime.getHeapUsage')
    return { megabytes: usedSize / 1e6, ...(await cdp.send('Memory.getDOMCounters')) }
  }
  // The growth counts after the first rounds only, in which the app fills its caches.
  const before = await after(100)
  const then = await after(200)
  return [
    { name: `Memory after 100 ${steps}, MB`, value: before.megabytes },
    // Room for what the engine and the router keep, not for a screen that stays behind on each round.
    { name: '200 more: growth, MB', value: then.megabytes - before.megabytes, below: 1 },
    { name: '200 more: growth, DOM nodes', value: then.nodes - before.nodes, below: 50 },
  ]
}
