import { availableParallelism } from 'node:os'
import { createBackend } from '@backend/backend'
import type { Browser, Page, Request } from 'playwright-core'
import type { Flavor } from '../../scripts/build'
import { serveApps } from '../../scripts/serving'
import { pathOf, scenesOf } from './all-scenes'
import { type Levers, PEOPLE, type Scene } from './scene'

export const USUAL_PHONE = { width: 390, height: 844 }
export const SMALL_PHONE = { width: 360, height: 640 }

export interface View {
  app: Flavor
  scene: Scene
  state: 'filled' | 'empty' | 'loading' | 'failed'
  title: string
}

/** Every scene of an app in each state that it has. */
export const viewsOf = (app: Flavor): View[] =>
  scenesOf(app).flatMap((scene, _, all) => {
    const { reads = scene === all.find((other) => pathOf(other) === pathOf(scene)) } = scene
    const states: View['state'][] = ['filled']
    if (scene.empty) states.push('empty')
    if (reads) states.push('loading', 'failed')
    return states.map((state) => {
      const words = [pathOf(scene), scene.note, state !== 'filled' && state]
      return { app, scene, state, title: words.filter(Boolean).join(' · ') }
    })
  })

/** What the frame around all screens asks for: it is answered in every state. */
const FRAME = /\/api\/v1\/(auth|location|meta|presence|push|site-config)\b/
/** Where the sample family lives, and some streets from there. */
const PLACES = {
  family: { latitude: 30.6566, longitude: 104.0787, accuracy: 20 },
  caregiver: { latitude: 30.6611, longitude: 104.0742, accuracy: 20 },
}

/** Opens a view on a phone and a backend of its own, and hands it over when it has come to rest. */
export async function visit<Result>(
  browser: Browser,
  { app, scene, state }: View,
  look: (page: Page, resize: (size: typeof USUAL_PHONE) => Promise<void>) => Promise<Result>,
  { viewport = USUAL_PHONE, deviceScaleFactor = 1 } = {},
) {
  const backend = createBackend({ levers: true })
  const apps = await serveApps(backend)
  const { as = PEOPLE[app].usual } = scene
  const phone = state === 'empty' ? PEOPLE[app].newcomer : as
  const saved = [{ name: 'perm_notice_location', value: '1' }]
  if (phone) {
    const login = backend.levers.signIn({ role: app, phone })
    saved.push({ name: `qinghe_auth_${app}`, value: JSON.stringify(login) })
  }
  const context = await browser.newContext({
    viewport,
    deviceScaleFactor,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    reducedMotion: 'reduce',
    permissions: ['geolocation'],
    geolocation: PLACES[app],
    storageState: { cookies: [], origins: [{ origin: apps.urls[app], localStorage: saved }] },
  })
  try {
    if (state === 'empty') cancelOpenOrders(backend.levers)
    else scene.stage?.(backend.levers)
    const page = await context.newPage()
    const isSpoilt = (url: string) => url.includes('/api/v1/') && !FRAME.test(url)
    const atRest = watchRequests(page, (url) => state === 'loading' && isSpoilt(url))
    if (state === 'loading' || state === 'failed') {
      await page.route(
        ({ href }) => isSpoilt(href),
        (route) => (state === 'failed' ? route.abort() : undefined),
      )
    }
    await page.goto(apps.urls[app] + scene.path)
    await page.locator('#start').waitFor({ state: 'detached' })
    await atRest()
    if (scene.steps && state !== 'empty') {
      await scene.steps(page)
      await atRest()
    }
    return await look(page, async (size) => {
      await page.setViewportSize(size)
      await atRest()
    })
  } finally {
    await context.close()
    apps.close()
    backend.close()
  }
}

/** Whether the page says that something could not be read, and offers to try again. */
export async function showsFailure(page: Page) {
  const retry = page.getByRole('alert').getByRole('button', { name: /重试|重新|刷新/ })
  return (await retry.count()) > 0
}

function cancelOpenOrders(levers: Levers) {
  const name = 'service_orders'
  for (const { id, status } of levers.records(name) as { id: number; status?: string }[]) {
    if (status === 'pending_dispatch')
      levers.changeRecord({ name, id, changes: { status: 'cancelled' } })
  }
}

/** Gives a wait for a moment in which the page neither asks for anything nor changes its text. */
function watchRequests(page: Page, isHeld: (url: string) => boolean) {
  const open = new Set<Request>()
  let asked = 0
  page.on('request', (request) => {
    asked++
    if (!isHeld(request.url())) open.add(request)
  })
  page.on('requestfinished', (request) => open.delete(request))
  page.on('requestfailed', (request) => open.delete(request))
  const text = () => page.locator('#root').innerText()
  return async () => {
    for (let turn = 0; turn < 100; turn++) {
      const [wasIdle, askedBefore, before] = [open.size === 0, asked, await text()]
      // Timed in the page: on a busy machine its own work comes first.
      await page.evaluate(
        'new Promise((go) => setTimeout(() => requestIdleCallback(go, { timeout: 500 }), 350))',
      )
      if (wasIdle && before && (await text()) === before && asked === askedBefore) return
    }
    throw new Error(`${page.url()} does not come to rest`)
  }
}

/** Works through a list on several phones at once; the results keep its order. */
export async function sideBySide<Item, Result>(
  items: Item[],
  work: (item: Item) => Promise<Result>,
) {
  const results: Result[] = []
  const waiting = items.entries()
  const phones = Array.from({ length: Math.min(8, availableParallelism() + 1) }, async () => {
    for (const [at, item] of waiting) results[at] = await work(item)
  })
  await Promise.all(phones)
  return results
}
