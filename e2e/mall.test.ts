import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import { see, tap } from './gestures'
import { journey } from './journey'
import { PEOPLE } from './screens/scene'

/** Chengdu's own goods, which get three sizes at one price here. */
const FRAME = { id: 23, name: '铝合金助行架' }
const BELL = { id: 14, name: '一键呼叫器' }
const NOTE = '这次一定要大号，上次的小了'
const REVIEW = '收到就是坏的，已经联系换货。'

const size = (id: number, specName: string, stock: number) => {
  return { id, specName, stock, price: 168, status: 'on' }
}

async function addToCart(page: Page, choose?: string) {
  await tap(page, '加入购物车')
  await see(page, '购买数量')
  if (choose) await page.getByRole('radio', { name: choose }).click()
  await tap(page, '加入购物车')
  await see(page, '已加入购物车')
  await tap(page, '确定')
}

journey('who packs knows what was bought, and each review stands at its goods', async (walk) => {
  const skus = [size(1, '小号', 8), size(2, '中号', 8), size(3, '大号', 1)]
  const changes = { name: FRAME.name, skus }
  walk.backend.levers.changeRecord({ name: 'mall_products', id: FRAME.id, changes })

  const page = await walk.open(walk.urls.family, { role: 'family', phone: PEOPLE.family.usual })
  await page.getByRole('tab', { name: /^商城/ }).click()
  await page.getByRole('radio', { name: '居家安全' }).click()
  await tap(page, new RegExp(`^${BELL.name}`))
  await addToCart(page)
  const shelf = (id: number) => page.goto(`${walk.urls.family}/family/mall-product?id=${id}`)
  await shelf(FRAME.id)
  await addToCart(page, '大号')
  await page.goto(`${walk.urls.family}/cart`)
  await tap(page, '去结算(2)')
  await page.getByLabel('买家备注').fill(NOTE)
  await tap(page, '提交订单（30分钟内支付）')
  const [cashier] = await Promise.all([page.waitForEvent('popup'), tap(page, '支付宝支付')])
  await see(cashier, '¥247.00')
  await see(page, '订单详情')
  await tap(cashier, '确认支付')
  await see(page, '支付成功')

  const orders = walk.backend.levers.records('mall_orders') as { order_no?: string }[]
  const orderNo = orders.at(-1)!.order_no!
  const desk = await walk.openConsole('/branch/mall', 'chengdu')
  const row = desk.getByRole('row').filter({ hasText: orderNo })
  const goods = new RegExp(`${FRAME.name}（大号）×1`)
  await row.getByText(goods).waitFor()
  await row.getByText(NOTE).waitFor()
  await row.getByRole('button', { name: '发货' }).click()
  const dialog = desk.getByRole('dialog')
  await dialog.getByText(goods).waitFor()
  await dialog.getByText(NOTE).waitFor()
  await desk.getByPlaceholder('快递单号（必填）').fill('SF 1&2')
  await tap(desk, '确认发货')
  await see(desk, '发货成功')

  await desk.getByRole('tab', { name: '商品管理' }).click()
  const stocked = desk.getByRole('row').filter({ hasText: FRAME.name })
  await stocked.getByRole('button', { name: '改库存' }).click()
  await desk.getByLabel('大号').fill('20')
  await tap(desk, '保存')
  await stocked.getByText(/库存 36 /).waitFor()
  await shelf(FRAME.id)
  await tap(page, '立即购买')
  await page.getByRole('radio', { name: '大号' }).click()
  await see(page, /^库存 20 件/)

  await page.goto(`${walk.urls.family}/family/mall-orders`)
  await page.getByText(`订单号：${orderNo}`).click()
  await see(page, '物流信息')
  const [carrier] = await Promise.all([page.context().waitForEvent('page'), tap(page, '快递查询')])
  await see(carrier, '快递单号 SF 1&2')
  assert.match(await carrier.locator('body').innerText(), /商家已发货/)
  await carrier.close()
  await tap(page, '确认收货')
  await tap(page, '确认')
  await see(page, '快件已签收')
  await tap(page, '去评价')
  await page.getByRole('radio', { name: BELL.name }).click()
  await page.getByRole('radio', { name: / 1 星$/ }).click()
  await page.getByLabel('评价内容').fill(REVIEW)
  await tap(page, '提交评价')
  await see(page, '提交成功')

  await shelf(BELL.id)
  await see(page, REVIEW)
  await shelf(FRAME.id)
  await see(page, '暂无评价')
})

journey('where windows are blocked, the way back from the cashier is the order', async (walk) => {
  // The family's city is found late: the sheet must not be opened on a page that then goes.
  walk.backend.levers.planFault({ path: '/api/v1/family/addresses', delay: 1500 })
  const page = await walk.open(`${walk.urls.family}/family/mall-product?id=13`, {
    role: 'family',
    phone: PEOPLE.family.usual,
  })
  const cityFound = page.waitForResponse(/products\/13\?cityId=/)
  await page.evaluate('window.open = () => null')
  await tap(page, '立即购买')
  await cityFound
  await see(page, '购买数量')
  await tap(page, '立即购买')
  await tap(page, '提交订单（30分钟内支付）')
  await tap(page, '微信支付')
  await tap(page, '确认支付')
  await see(page, '支付成功，请返回晴禾乐居查看订单')
  await page.goBack()
  await see(page, '订单已支付，我们将尽快为您发货')
})
