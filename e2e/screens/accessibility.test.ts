import assert from 'node:assert/strict'
import { test } from 'node:test'
import { launchBrowser } from '../browser'
import { pathOf } from './all-scenes'
import { audit, cutTexts } from './audit'
import { APPS } from './scene'
import { unlistedRoutes } from './unlisted'
import {
  isSeenLarge,
  LARGE_DISPLAY,
  SEEN_LARGE,
  SMALL_DESK,
  SMALL_PHONE,
  sideBySide,
  type View,
  viewsOf,
  visit,
} from './visit'

/** A window as narrow as a small phone, and so long that little is scrolled out of sight. */
const UNROLLED = { ...SMALL_PHONE, height: 4000 }

/** `SHARE=1/3` takes every third view: one process cannot play the backends of all pages at once. */
const [share = 1, shares = 1] = process.env.SHARE?.split('/').map(Number) ?? []
const once = share === 1 ? test : () => {}

once('every built screen has a scene in e2e/scenes', () => {
  assert.deepEqual(unlistedRoutes(), [])
})

once('the audit finds what it looks for', async (t) => {
  const browser = await launchBrowser()
  t.after(() => browser.close())
  const page = await browser.newPage({ viewport: SMALL_PHONE })
  await page.setContent(`<html lang="en"><title>Faults</title>
    <p style="color: #aaa">pale</p>
    <p dir="auto" style="width: 400px">wide</p>
    <div style="display: flex; flex-direction: column-reverse">
      <button style="height: 44px"></button><button>low</button>
    </div>`)
  const kinds = (await audit(page)).map((finding) => finding.split(':')[0])
  assert.deepEqual(kinds, ['button-name', 'color-contrast', 'tap size', 'focus order', 'overflow'])

  // Six characters are as wide as six times their size, whatever fonts this machine has.
  const line = (width: number, text: string) =>
    `<p dir="auto" style="width: ${width}px; font: 600 16px serif; white-space: nowrap;
      overflow: hidden">${text}</p>`
  await page.setContent(line(96, '上门助浴服务') + line(94, '家庭医生签约'))
  assert.deepEqual(await cutTexts(page), ['家庭医生签约'])
})

once('a display that is set large cuts no names, amounts and times', async (t) => {
  const browser = await launchBrowser()
  t.after(() => browser.close())
  const views = viewsOf('family').filter(isSeenLarge)
  assert.equal(views.length, SEEN_LARGE.length)
  const viewport = { ...LARGE_DISPLAY, height: 4000 }
  const found = await sideBySide(views, async (view) => {
    const cut = await visit(browser, view, cutTexts, { viewport })
    return cut.map((text) => `${view.title}: ${text}`)
  })
  assert.deepEqual(found.flat(), [])
})

const PHONE = { on: 'a small phone', pointer: 'finger', viewport: UNROLLED } as const
/** The pages that most people see most often. They keep every rule, also the lesser ones. */
const MOST_USED = `
  / /orders /notifications /profile /family/services /family/category /family/booking
  /family/order-detail /family/order-pay /family/elders

  /hall /appointments /dispatch /earnings /caregiver/orders /caregiver/order-execute
  /caregiver/profile /caregiver/notifications /caregiver/wallet /caregiver/schedule

  /admin/dashboard /admin/orders /admin/order-detail /admin/order-cancel-requests
  /admin/finance/refunds /admin/support /admin/message-center /admin/review /admin/caregivers
  /admin/users
`.split(/\s+/)

const DESK = {
  on: 'a small computer',
  pointer: 'mouse',
  viewport: { ...SMALL_DESK, height: 2400 },
} as const

for (const app of APPS) {
  const { on, pointer, viewport } = app === 'console' ? DESK : PHONE
  test(`everybody can read and use the ${app} app on ${on}`, async (t) => {
    const browser = await launchBrowser()
    t.after(() => browser.close())
    const views = viewsOf(app).filter((_, at) => at % shares === share - 1)
    const check = async (view: View) => {
      const isMostUsed = view.state === 'filled' && MOST_USED.includes(pathOf(view.scene) ?? '')
      const look = visit(browser, view, (page) => audit(page, pointer, isMostUsed), { viewport })
      const found = await look.catch((error) => [String(error)])
      return [...new Set(found)].map((finding) => `${view.title}: ${finding}`)
    }
    const findings = await sideBySide(views, check, shares)
    assert.ok(findings.flat().length === 0, findings.flat().join('\n'))
  })
}
