import assert from 'node:assert/strict'
import { clientOf } from '@backend/client'
import type { Page } from 'playwright-core'
import { agree, see, standAtTheDoor, tap, until } from './gestures'
import { journey } from './journey'

const FAMILY = { role: 'family', phone: '13800000002' } as const
const CAREGIVER = { role: 'caregiver', phone: '13800000101' } as const

/** A photo of one pixel. */
const PHOTO = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

const choose = (page: Page, name: string | RegExp) =>
  page.getByRole('radio', { name }).first().click()

journey('a family books a cleaner, who reads what it has told', async ({ open, urls, backend }) => {
  const home = { regionCode: '510104', detail: '锦华苑5号楼101', lat: 30.6541, lng: 104.0812 }
  await clientOf(backend, FAMILY)('POST', '/api/v1/family/addresses', {
    body: { ...home, contactName: '周女士', contactPhone: '13900000002' },
  })
  const page = await open(`${urls.family}/about`, FAMILY)
  await standAtTheDoor(page.context())
  await page.evaluate("localStorage.setItem('perm_notice_location', '1')")
  await page.goto(urls.family)
  await tap(page, '更多，家政服务专区')
  await tap(page, /^家庭保洁，/)
  await tap(page, /^日常保洁（2小时）/)
  await see(page, '下单需建家政档案')
  await tap(page, '立即预约')

  await see(page, '家政服务建档')
  await choose(page, '公寓')
  await page.getByLabel('房屋面积（㎡），必填').fill('89')
  await page.getByLabel('所在楼层，必填').fill('6')
  const chooser = page.waitForEvent('filechooser')
  await tap(page, /^添加现场照片/)
  await (await chooser).setFiles({ name: 'room.png', mimeType: 'image/png', buffer: PHOTO })
  await see(page, '1/3')
  await tap(page, '保存并继续')

  await see(page, '预约上门时间')
  await choose(page, /^周/)
  await choose(page, '09:00 - 12:00')
  await page.getByLabel('备注', { exact: true }).fill('家里有猫，进门请随手关门')
  await agree(page)
  await tap(page, '提交订单')
  await see(page, '下单成功')
  await tap(page, '去支付')
  // A picture's address runs out: the profile keeps its key.
  assert.match(JSON.stringify(backend.levers.records('business_profiles')), /"photos":\["upload\//)

  await choose(page, '支付宝')
  await tap(page, /^确认支付 ¥/)
  await tap(page, '确认支付')
  const cashier = () =>
    page
      .context()
      .pages()
      .find((one) => one.url().includes('/cashier'))
  await until('the cashier', () => cashier() !== undefined)
  await tap(cashier()!, '确认支付')
  await see(page, '支付成功')
  await page.goto(`${urls.family}/orders`)
  await see(page, '家政服务')

  const { id } = backend.levers.records('service_orders').at(-1)!
  backend.levers.setCaregiver({ phone: CAREGIVER.phone, isOnline: true })
  const hall = await open(`${urls.caregiver}/about`, CAREGIVER)
  await hall.evaluate("localStorage.setItem('perm_notice_location', '1')")
  await hall.goto(`${urls.caregiver}/hall`)
  const card = hall.getByTestId(`order-card-${id}`).first()
  await card.getByText(/09:00-12:00/).waitFor()
  await card.getByRole('button', { name: '查看抢单' }).click()
  await tap(hall, '立即抢单')
  await tap(hall, '确认接单')
  await see(hall, '待出发 / 导航中')
  await see(hall, /备注：家里有猫，进门请随手关门\s+房屋类型：公寓\s+房屋面积：89㎡/)
  assert.equal(await hall.getByText(/老人(健康)?档案/).count(), 0)
})
