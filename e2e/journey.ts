import assert from 'node:assert/strict'
import { mkdirSync } from 'node:fs'
import { after, before, test } from 'node:test'
import { setTimeout } from 'node:timers/promises'
import { createBackend } from '@backend/backend'
import type { Browser, BrowserContext, Page } from 'playwright-core'
import type { AuthRecord, Role } from '@/core/logins/saved-logins'
import { serveApps } from '../scripts/serving'
import { brokenRecords } from '../test/broken-records'
import { beginAtTen } from '../test/daytime'
import { launchBrowser } from './browser'

export interface Walk {
  /** The three origins of this journey, on ports of their own. */
  urls: Awaited<ReturnType<typeof serveApps>>['urls']
  backend: ReturnType<typeof createBackend>
  /** Opens a page as on a phone, on which `as` is logged in already. */
  open(url: string, as?: { role: Role; phone: string }): Promise<Page>
  /** Opens a console on a computer, on which the account with this user name is logged in. */
  openConsole(path: string, username?: string): Promise<Page>
  /** Lets a fault that the journey causes itself into the browser's log. */
  expectFault(text: RegExp): void
}

const PICTURES = 'dist/journeys'
/** A microphone that hears a tone, and needs nobody to allow it. */
const FAKE_MICROPHONE = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream']
/** `JITTER=400 npm test -- e2e` holds each answer back for up to so many ms, to bring out races. */
const JITTER = Number(process.env.JITTER ?? 0)
let browser: Browser

const ahead = beginAtTen()

before(async () => {
  browser = await launchBrowser(FAKE_MICROPHONE)
})
after(() => browser?.close())

/**
 * Walks through the built apps in a real browser, with a backend that is new and only this
 * journey's. Errors in the browser's log fail it.
 */
export function journey(name: string, walk: (walk: Walk) => Promise<void>, timeout = 240_000) {
  test(name, { timeout }, async () => {
    const backend = createBackend({ levers: true })
    const apps = await serveApps(JITTER ? withJitter(backend) : backend)
    const device = (viewport: { width: number; height: number }) =>
      browser.newContext({ viewport, locale: 'zh-CN', timezoneId: 'Asia/Shanghai' })
    const phone = await device({ width: 390, height: 844 })
    const computer = await device({ width: 1440, height: 900 })
    for (const context of [phone, computer]) await context.addInitScript(beginAtTen, ahead)
    const faults = collectFaults([phone, computer])
    const expected: RegExp[] = []
    try {
      await walk({
        urls: apps.urls,
        backend,
        async open(url, as) {
          const page = await phone.newPage()
          if (as) await saveLogin(page, new URL(url).origin, backend.levers.signIn(as))
          await page.goto(url)
          return page
        },
        async openConsole(path, username) {
          const page = await computer.newPage()
          if (username)
            await saveLogin(page, apps.urls.consoles, backend.levers.signIn({ username }))
          await page.goto(apps.urls.consoles + path)
          return page
        },
        expectFault: (text) => expected.push(text),
      })
      const unexpected = faults.filter((fault) => !expected.some((text) => text.test(fault)))
      assert.equal(unexpected.length, 0, 'The browser logged errors')
      assert.deepEqual(brokenRecords.splice(0), [])
    } catch (error) {
      console.log(['The browser logged:', ...faults].join('\n  '))
      await savePictures([...phone.pages(), ...computer.pages()], name)
      throw error
    } finally {
      // A browser that is gone already after a time-out must not stop the clean-up: open servers
      // would keep the run alive.
      for (const context of [phone, computer]) await context.close().catch(() => {})
      apps.close()
      backend.close()
    }
  })
}

const withJitter = (backend: Walk['backend']): Walk['backend'] => ({
  ...backend,
  async fetch(...request) {
    const answer = await backend.fetch(...request)
    // A stream has begun already, and may end meanwhile.
    if (!answer.headers.get('content-type')?.startsWith('text/event-stream'))
      await setTimeout(Math.random() ** 3 * JITTER)
    return answer
  },
})

async function saveLogin(page: Page, origin: string, login: AuthRecord) {
  const blank = `${origin}/blank`
  await page.route(blank, (route) =>
    route.fulfill({ contentType: 'text/html', body: '<link rel="icon" href="data:,">' }),
  )
  await page.goto(blank)
  await page.evaluate(([key, record]) => localStorage.setItem(key, record), [
    `qinghe_auth_${login.role}`,
    JSON.stringify(login),
  ] as const)
}

function collectFaults(contexts: BrowserContext[]) {
  const faults: string[] = []
  const add = (text: string) => faults.push(text.split('\n').slice(0, 6).join('\n'))
  for (const context of contexts) {
    context.on('console', (message) => {
      if (message.type() === 'error') add(`${message.text()}\n    at ${message.location().url}`)
    })
    context.on('weberror', (error) => add(String(error.error().stack)))
    context.on('requestfailed', (request) => {
      const reason = request.failure()?.errorText
      // A page that is left takes its requests back.
      if (reason !== 'net::ERR_ABORTED') add(`${reason}: ${request.url()}`)
    })
  }
  return faults
}

async function savePictures(pages: Page[], name: string) {
  mkdirSync(PICTURES, { recursive: true })
  for (const [at, page] of pages.entries()) {
    const path = `${PICTURES}/${name.replace(/[^\w]+/g, '-')}-${at + 1}.png`
    await page.screenshot({ path }).then(
      () => console.log(`${page.url()} looked like ${path}`),
      () => console.log(`${page.url()} could not be photographed`),
    )
  }
}
