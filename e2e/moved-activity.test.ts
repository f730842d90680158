import assert from 'node:assert/strict'
import { catalogItems } from '@backend/catalog/items'
import { clientOf } from '@backend/client'
import { DAY, localDate } from '@backend/core/clock'
import { see, tap } from './gestures'
import { journey } from './journey'
import { rowOf } from './road/finance'

const FAMILY = { role: 'family', phone: '13800000001' } as const

const dayAhead = (days: number) => localDate(Date.now() + days * DAY)

journey('a full activity moves by a day, and one family stays at home', async (walk) => {
  const { open, openConsole, urls, backend } = walk
  const desk = await openConsole('/branch/catalog', 'chengdu')
  const openDates = async () => {
    await desk.getByRole('button', { name: /^区块7 / }).click()
    await desk.getByPlaceholder('搜索本区块服务名称').fill('社区手工活动')
    await tap(desk, '编辑')
  }
  await openDates()
  await tap(desk, '新增场次')
  await desk.getByLabel(/^场次日期/).fill(dayAhead(1))
  await desk.getByLabel(/^场次时间/).fill('23:30')
  await desk.getByLabel(/^活动地点/).fill('玉林北街广场')
  await desk.getByLabel(/^名额上限/).fill('12')
  await tap(desk, '保存')
  await see(desk, `${dayAhead(1)} 23:30`)

  const itemId = backend.transact((db) => db(catalogItems).find({ name: '社区手工活动' })!.id)
  const { id: sessionId } = backend.levers.records('activity_sessions').at(-1)!
  const orders: number[] = []
  for (const participantCount of [10, 1, 1]) {
    const wish = { itemId, sessionId, elderId: 1, participantCount, agreedAgreement: true }
    const { body } = await clientOf(backend, FAMILY)('POST', '/api/v1/orders/activity', {
      body: wish,
    })
    backend.levers.playOrder({ id: body.id, move: 'pay' })
    orders.push(body.id)
  }

  await desk.reload()
  await openDates()
  const row = rowOf(desk, '玉林北街广场')
  await row.getByText('12/12').waitFor()
  await row.getByRole('button', { name: '修改' }).click()
  await desk.getByLabel(/^场次日期/).fill(dayAhead(2))
  await tap(desk, '保存')
  await see(desk, `${dayAhead(2)} 23:30`)

  const family = await open(`${urls.family}/family/order-detail?id=${orders[2]}`, FAMILY)
  await family
    .getByText(new RegExp(dayAhead(2)))
    .first()
    .waitFor()
  await tap(family, '取消报名（全额退款）')
  await tap(family, '确认取消')
  await family.getByRole('heading', { name: '已退款' }).waitFor()
  await desk.reload()
  await openDates()
  await row.getByText('11/12').waitFor()
  const ahead = backend.levers
    .records('service_orders')
    .filter(({ id }) => orders.includes(id))
    .map((order) => (order as { status?: string }).status)
  assert.deepEqual(ahead, ['booked', 'booked', 'refunded'])
})
