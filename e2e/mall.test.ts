import assert from 'node:assert/strict'
import { see, tap } from './gestures'
import { journey } from './journey'
import { PEOPLE } from './screens/scene'

const PRODUCT = /^人体感应小夜灯/
const REVIEW = '夜里起身不用再摸开关了。'

journey('a family buys goods, its city ships them, and its review shows', async (walk) => {
  const page = await walk.open(walk.urls.family, { role: 'family', phone: PEOPLE.family.usual })
  const tab = (name: RegExp) => page.getByRole('tab', { name }).click()
  await tab(/^商城/)
  await page.getByRole('radio', { name: '居家安全' }).click()
  await tap(page, PRODUCT)
  await see(page, /库存 240 件$/)
  await tap(page, '加入购物车')
  await see(page, '购买数量')
  await tap(page, '加入购物车')
  await see(page, '已加入购物车')
  await tap(page, '确定')
  await tap(page, '返回')

  await tab(/购物车/)
  await tap(page, '去结算(1)')
  await tap(page, '提交订单（30分钟内支付）')
  const [cashier] = await Promise.all([page.waitForEvent('popup'), tap(page, '支付宝支付')])
  await see(cashier, '¥35.00')
  await see(page, '订单详情')
  await tap(cashier, '确认支付')
  await see(page, '支付成功')

  const orders = walk.backend.levers.records('mall_orders') as { order_no?: string }[]
  const orderNo = orders.at(-1)!.order_no!
  const desk = await walk.openConsole('/branch/mall', 'chengdu')
  const row = desk.getByRole('row').filter({ hasText: orderNo })
  await row.getByRole('button', { name: '发货' }).click()
  await desk.getByPlaceholder('快递单号（必填）').fill('SF 1&2')
  await tap(desk, '确认发货')
  await see(desk, '发货成功')

  await tap(page, '查看订单')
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
  await page.getByRole('radio', { name: / 5 星$/ }).click()
  await page.getByLabel('评价内容').fill(REVIEW)
  await tap(page, '提交评价')
  await see(page, '提交成功')

  await page.goto(`${walk.urls.family}/mall?category=居家安全`)
  await tap(page, PRODUCT)
  await see(page, /库存 239 件$/)
  await see(page, REVIEW)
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
