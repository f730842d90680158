import assert from 'node:assert/strict'
import { setTimeout } from 'node:timers/promises'
import type { Page, Route } from 'playwright-core'
import { see, tap } from '../gestures'
import { CAREGIVER, calmly, logInBySms, type Manner, type Road } from './road'
import { closeDialog, type Step } from './steps'

/**
 * How long the line stays down after the screen has told of it. `OUTAGE_SECONDS=30` is a tunnel.
 */
export const OUTAGE_MS = Number(process.env.OUTAGE_SECONDS ?? 0) * 1000

export const reloading: Manner = async (step, page, road) => {
  await page.reload()
  await calmly(step, page, road)
}

/** Breaks the line with the press: before the backend has heard of it, or after. */
export const losing =
  (lost: 'request' | 'answer'): Manner =>
  async (step, page, road) => {
    const phone = page.context()
    const breakLine = async (route: Route) => {
      if (route.request().method() !== 'POST') return route.fallback()
      if (lost === 'answer') await route.fetch()
      await phone.setOffline(true)
      await route.abort()
    }
    const path = (url: URL) => url.pathname.endsWith(`/${step.writes}`)
    await step.fill?.(page)
    await page.route(path, breakLine)
    await step.press(page).click()
    await page
      .getByText(/失败|网络异常/)
      .first()
      .waitFor()
    await page.unroute(path)
    await setTimeout(OUTAGE_MS)
    await phone.setOffline(false)
    await tryAgain(step, page)
    await step.done(page, road)
  }

/** Presses again, unless the screen has found out by itself that the step is done. */
async function tryAgain(step: Step, page: Page) {
  await closeDialog(page)
  page.setDefaultTimeout(3000)
  try {
    await step.refill?.(page)
    await step.press(page).click()
  } catch {
    // Nothing is left to press: whether that is right shows next.
  }
  page.setDefaultTimeout(30_000)
}

/** Takes the same step in a second tab at the same moment. */
export const twice: Manner = async (step, page, road) => {
  const twin = await road.open(page.url())
  // What it sends tells also where its phone is.
  await twin.waitForLoadState('networkidle')
  await step.fill?.(page)
  await step.fill?.(twin)
  const path = (url: URL) => url.pathname.endsWith(`/${step.writes}`)
  // Both requests are held until both were sent.
  const held: Route[] = []
  await page.context().route(path, async (route) => {
    if (route.request().method() !== 'POST' || held.push(route) > 2) return route.fallback()
    if (held.length === 2) for (const one of held) await one.fallback()
  })
  await Promise.all([step.press(page).click(), step.press(twin).click()])
  await step.done(page, road)
  await page.context().unroute(path)
  await twin.close()
}

/** Ends both logins in the middle of the service, the caregiver's with her report on the screen. */
export const expiring: Manner = async (step, page, road) => {
  if (step.name === 'end') {
    await step.fill?.(page)
    // The login ends with the press and no sooner, or a poll would lead her away from the button.
    const expire = (route: Route) => {
      for (const { id } of road.backend.levers.records('sessions')) {
        road.backend.levers.changeRecord({ name: 'sessions', id, changes: { expiresAt: 0 } })
      }
      return route.fallback()
    }
    await page.route(({ pathname }) => pathname.endsWith(`/${step.writes}`), expire, { times: 1 })
    await step.press(page).click()
    await Promise.all([caregiverComesBack(road), familyComesBack(road)])
    assert.equal(road.order().end_time, undefined)
  }
  await calmly(step, page, road)
}

async function caregiverComesBack({ caregiver: page }: Road) {
  await see(page, '结束服务失败')
  await closeDialog(page)
  await see(page, '登录已过期，请重新登录')
  await tap(page, '切换到账号密码登录')
  await page.getByPlaceholder('请输入手机号').fill(CAREGIVER.phone)
  await page.getByPlaceholder('请输入密码').fill('Qinghe2026')
  await tap(page, '提交密码登录')
  // The login leads back to the trip.
  await see(page, '全程录音留证中')
}

async function familyComesBack(road: Road) {
  const { family: page, backend } = road
  await see(page, '登录已过期，请重新登录')
  // A minute lies between two codes.
  backend.levers.advanceClock(60_000)
  await logInBySms(page, road)
  await page.getByRole('heading', { name: '服务中' }).waitFor()
}
