import assert from 'node:assert/strict'
import type { OrderRecord } from '@backend/orders/order-record'
import { see, tap } from './gestures'
import { journey } from './journey'
import { admitNewcomer, applyIn, NEWCOMER } from './road/newcomer'
import { CHENGDU } from './road/setting'

journey('a newcomer becomes a caregiver and takes her first order', async (walk) => {
  const { openConsole, urls, backend } = walk
  const page = await applyIn(CHENGDU, walk)
  await admitNewcomer(await openConsole('/branch/orders', 'chengdu'))

  await page.goto(`${urls.caregiver}/caregiver/profile`)
  await see(page, '已上岗')
  await page.getByRole('tab', { name: '选单' }).click()
  await page.getByRole('switch', { name: '在线' }).click()
  await page.getByRole('button', { name: '查看抢单' }).first().click()
  await tap(page, '立即抢单')
  await tap(page, '确认接单')
  await see(page, '待出发 / 导航中')
  const hers = backend.levers.signIn(NEWCOMER).profile?.id
  const orders = backend.levers.records('service_orders') as OrderRecord[]
  assert.equal(orders.filter(({ caregiver_id }) => caregiver_id === hers).length, 1)
})
