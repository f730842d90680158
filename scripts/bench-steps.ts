import type { CDPSession, Page } from 'playwright-core'
import { launchBrowser } from '../e2e/browser'
import { Stop } from './command'

/** A figure, and the target that it has to stay below. */
export type Figure = { name: string; value: number; below?: number }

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
  return runs.slice(0, runs.length / RUNS).map((figure) => ({
    ...figure,
    value: median(runs.filter(({ name }) => name === figure.name).map(({ value }) => value)),
  }))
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
