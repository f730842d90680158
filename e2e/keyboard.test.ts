import assert from 'node:assert/strict'
import { takeOnSample } from '@backend/caregiver/care-workers'
import type { Db } from '@backend/core/store'
import { ACCEPTED, addFamily, playStory } from '@backend/orders/desk/busy-days'
import type { Page } from 'playwright-core'
import { see } from './gestures'
import { journey } from './journey'

const CAREGIVER = '13800000159'
const REFUNDS = 10

/** Breaks off ten services, whose families ask for their money back. */
function fileRefunds(db: Db) {
  takeOnSample(db, { phone: CAREGIVER, name: '向红梅', lat: 29.5752, lng: 106.5325 })
  for (let at = 0; at < REFUNDS; at++) {
    const family = addFamily(db, 1, at, '秦光秀', `1370000291${at}`)
    const moves = [...ACCEPTED, 'arrive', 'start'] as const
    const people = { family, caregiver: CAREGIVER }
    playStory({ db, now: Date.now() }, [-21 - 24 * at, moves, 'askForRefund'], people, ['足部护理'])
  }
}

const focused = (page: Page) =>
  page.evaluate(() => {
    const { activeElement } = document
    return activeElement?.getAttribute('aria-label') || activeElement?.textContent || ''
  })

/** Presses Tab until the focus is on `name`, and says how often. */
async function tabTo(page: Page, name: string) {
  for (let presses = 1; presses <= 60; presses++) {
    await page.keyboard.press('Tab')
    if ((await focused(page)).startsWith(name)) return presses
  }
  throw new Error(`60 Tabs do not lead to ${name}`)
}

journey('a clerk decides on ten refunds by keyboard alone', async ({ backend, openConsole }) => {
  backend.transact(fileRefunds)
  const desk = await openConsole('/admin/finance/refunds', 'hq-finance')
  await see(desk, '退款审批工作台')
  assert.match(await desk.title(), /^退款审批工作台/)

  assert.equal(await tabTo(desk, '跳到内容'), 1)
  await desk.keyboard.press('Enter')
  await desk.waitForFunction(() => document.activeElement?.textContent === '退款审批工作台')
  await tabTo(desk, '全部')
  await desk.keyboard.press('ArrowRight')
  await desk.keyboard.press('Enter')

  const waiting = desk.getByRole('tab', { name: /^待审核/ })
  const left = async () => Number((await waiting.textContent())?.match(/\d+/))
  await waiting.filter({ hasText: /\d/ }).waitFor()
  const atFirst = await left()
  assert.ok(atFirst >= REFUNDS)
  await tabTo(desk, '同意退款')
  for (let done = 1; done <= REFUNDS; done++) {
    await desk.keyboard.press('Enter')
    await desk.getByRole('dialog').getByText('确认退款').waitFor()
    await desk.keyboard.press('Enter')
    await waiting.filter({ hasText: `（${atFirst - done}）` }).waitFor()
    if (done === REFUNDS) break
    // The next refund has moved up: the keyboard is in its row already.
    const tabs = await tabTo(desk, '同意退款')
    assert.ok(tabs <= 4, `${tabs} Tabs to the next refund`)
  }
  backend.levers.checkBooks(undefined)
})

journey('who only listens is told where each step leads', async (walk) => {
  const { backend, open, openConsole, urls } = walk
  backend.levers.addSampleTickets(undefined)
  const page = await open(urls.family)
  const services = page.getByRole('button', { name: '全部服务', exact: true })
  await services.focus()
  await page.keyboard.press('Enter')
  await page.waitForFunction(() => document.activeElement?.textContent === '全部服务')
  assert.match(await page.title(), /^全部服务/)
  await page.goBack()
  await page.waitForFunction(() => document.activeElement?.textContent?.includes('全部服务'))
  assert.ok(await services.evaluate((button) => button === document.activeElement))
  // A click beside everything leaves it: no change of the page brings the focus back.
  const ground = page.locator('[data-page]').filter({ has: services })
  await ground.click({ position: { x: 4, y: 300 } })
  await page.evaluate(() => document.body.append(document.createElement('p')))
  assert.ok(await ground.evaluate((element) => element === document.activeElement))

  const desk = await openConsole('/admin/support', 'hq')
  await desk.getByRole('list', { name: '工单' }).getByRole('button').first().press('Enter')
  await desk.waitForFunction(() => document.activeElement?.ariaLabel === '会话记录')

  // A button that is at work keeps the focus, and takes no second press.
  let sent = 0
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  await desk.route(/\/reply$/, async (route) => {
    sent++
    await held
    await route.continue()
  })
  await desk.getByRole('textbox', { name: '回复内容' }).fill('您好，已为您改到下午')
  await desk.getByRole('button', { name: '回复', exact: true }).focus()
  await desk.keyboard.press('Enter')
  await desk.waitForFunction(() => document.activeElement?.ariaBusy === 'true')
  await desk.keyboard.press('Enter')
  assert.equal(await desk.evaluate(() => document.activeElement?.ariaDisabled), 'true')
  answer()
  await see(desk, '您好，已为您改到下午')
  assert.equal(sent, 1)
})
