import assert from 'node:assert/strict'
import { setTimeout } from 'node:timers/promises'
import type { Route } from 'playwright-core'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { agree, standAtTheDoor, tap } from './gestures'
import { journey } from './journey'
import { logInBySms } from './road/road'
import { CHENGDU } from './road/setting'
import { preparationsIn } from './road/steps'

journey('a new family books its first visit', async (walk) => {
  const { open, urls, backend, expectFault } = walk
  const page = await open(`${urls.family}/family-login`)
  await standAtTheDoor(page.context())
  await logInBySms(page, walk)
  for (const step of preparationsIn(CHENGDU)) {
    await step.reach(page)
    await step.fill(page)
    await step.press(page).click()
    await step.done(page)
  }
  await tap(page, '返回')

  const total = (text: string) => page.locator('[aria-live=polite]', { hasText: text }).waitFor()
  await total('¥63')
  await agree(page)
  const ordersBefore = backend.levers.records('service_orders').length

  // The price rises at the last moment: nothing is ordered at the old one, nor before the new one
  // has come.
  const raisePrice = (route: Route) => {
    const items = backend.levers.records('catalog_items') as unknown as CatalogItem[]
    const { id } = items.find(({ name }) => name === '喂食喂水')!
    backend.levers.changeRecord({ name: 'catalog_items', id, changes: { price: 45 } })
    return route.continue()
  }
  await page.route('**/api/v1/orders', raisePrice, { times: 1 })
  const holdBack = async (route: Route) => {
    await setTimeout(1000)
    await route.continue()
  }
  await page.route('**/api/v1/catalog/quote', holdBack, { times: 1 })
  expectFault(/409/)
  await tap(page, /提交并预付/)
  await page.getByText('价格已更新').waitFor()
  await tap(page, 'OK')
  await total('¥73')

  // The order is saved, its answer is lost, and the family tries again: it is one order.
  const loseAnswer = async (route: Route) => {
    await route.fetch()
    await route.abort()
  }
  await page.route('**/api/v1/orders', loseAnswer, { times: 1 })
  expectFault(/ERR_/)
  await tap(page, /提交并预付/)
  await page.getByText('网络异常，请重试').waitFor()
  await tap(page, 'OK')
  await tap(page, /提交并预付/)
  await page.getByText('下单成功').waitFor()
  const orders = backend.levers.records('service_orders')
  assert.equal(orders.filter(({ id }) => id > ordersBefore).length, 1)

  await tap(page, '去支付')
  await page.waitForURL(/\/family\/order-pay/)

  // The way back leads to the order, and below it nothing waits to be ordered once more.
  await tap(page, '返回')
  await page.getByRole('heading', { name: '待支付' }).waitFor()
  await tap(page, '返回')
  await page
    .getByRole('checkbox', { name: /^喂食喂水/, checked: false })
    .first()
    .waitFor()
})
