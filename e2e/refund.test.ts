import assert from 'node:assert/strict'
import { takeOnSample } from '@backend/caregiver/care-workers'
import { HOUR, MINUTE } from '@backend/core/clock'
import type { Db } from '@backend/core/store'
import { addFamily, DONE, live } from '@backend/orders/desk/busy-days'
import { serviceOrders, visitTime } from '@backend/orders/order-record'
import { playOrder } from '@backend/orders/play-order'
import type { Locator, Page } from 'playwright-core'
import { button, see, tap } from './gestures'
import { journey } from './journey'

const FAMILY = { role: 'family', phone: '13700002901' } as const
const CAREGIVER = { role: 'caregiver', phone: '13800000159' } as const

/** Yesterday, in the franchise 重庆: ¥150 were served and ¥50 were not. */
function serveOrder(db: Db) {
  takeOnSample(db, { phone: CAREGIVER.phone, name: '向红梅', lat: 29.5752, lng: 106.5325 })
  const people = { family: addFamily(db, 1, 0, '秦光秀', FAMILY.phone), caregiver: CAREGIVER.phone }
  live({ db, now: Date.now() }, [-25, []], people, ['衣物清洗', '修剪指甲'])
  const { id, items_snapshot } = db(serviceOrders).last()!
  const order = db(serviceOrders).update(id, {
    ...{ total_amount: 200, prepaid_amount: 200, travel_fee: 0 },
    items_snapshot: items_snapshot.map((item, at) => ({ ...item, finalPrice: at ? 50 : 150 })),
  })
  const [booked, begin] = [Date.parse(order.created_at) + MINUTE, visitTime(order)]
  const times = [booked, booked, begin, begin, begin + HOUR, begin + HOUR]
  for (const [at, move] of DONE.entries()) {
    playOrder({ db, now: times[at]! }, { id, move, caregiver: CAREGIVER.phone, undone: true })
  }
  return order.order_no
}

async function holds(place: Locator, ...texts: string[]) {
  for (const text of texts) await place.getByText(text, { exact: true }).first().waitFor()
}

/** In cents. */
async function settledTotal(desk: Page, origin: string) {
  await desk.goto(`${origin}/admin/finance`)
  await desk.getByRole('tab', { name: '分润结算单' }).click()
  const name = await desk.getByRole('group', { name: /^结算总额/ }).getAttribute('aria-label')
  return Math.round(100 * Number(name!.match(/¥([\d,.]+)/)![1]!.replaceAll(',', '')))
}

journey('a refund takes its part from each of the three, and all of them read it', async (walk) => {
  const { backend, urls } = walk
  const desk = await walk.openConsole('/admin/finance', 'hq-finance')
  const totalBefore = await settledTotal(desk, urls.consoles)
  const orderNo = backend.transact(serveOrder)
  const row = desk.getByRole('row').filter({ hasText: orderNo })

  await desk.goto(`${urls.consoles}/admin/finance/clearings`)
  await holds(row, '¥200', '¥30', '¥40', '¥130')

  const family = await walk.open(`${urls.family}/orders/${orderNo}`, FAMILY)
  await tap(family, '确认未完成项退款 ¥50')
  await see(family, /平台审核中/)

  await desk.goto(`${urls.consoles}/admin/finance/refunds`)
  await see(desk, '退款审批工作台')
  await row.getByRole('button', { name: '同意退款' }).click()
  await tap(desk, '确认退款')
  await see(desk, '已退款并生成负金额冲正结算单')
  await desk.getByTestId('dialog-host').getByRole('button').last().click()
  const net = row.getByRole('group', { name: '回退后净额' })
  await holds(net, '总部 ¥22.5', '加盟商 ¥30', '护理员 ¥97.5')
  await button(desk, '同意退款').waitFor({ state: 'detached' })

  await family.reload()
  await see(family, /已退款/)
  await family.goto(`${urls.family}/family/notifications`)
  await see(family, '退款成功')

  const caregiver = await walk.open(`${urls.caregiver}/earnings`, CAREGIVER)
  await see(caregiver, '¥-32.5')
  await see(caregiver, '退款冲正')

  assert.equal((await settledTotal(desk, urls.consoles)) - totalBefore, 15_000)
  backend.levers.checkBooks(undefined)
})
