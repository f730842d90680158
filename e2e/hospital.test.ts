import assert from 'node:assert/strict'
import { clientOf } from '@backend/client'
import { localDate } from '@backend/core/clock'
import type { OrderRecord } from '@backend/orders/order-record'
import { see, standAtTheDoor, tap } from './gestures'
import { journey } from './journey'

journey('a hospital carries out the care that a family has booked with it', async (walk) => {
  const { open, openConsole, urls, backend } = walk
  // No surcharge is on, so that the visit costs its plain price at whatever hour this runs.
  for (const { id } of backend.levers.records('addon_templates')) {
    backend.levers.changeRecord({ name: 'addon_templates', id, changes: { value: 0 } })
  }
  const family = await open(`${urls.family}/family`, { role: 'family', phone: '13800000001' })
  await standAtTheDoor(family.context())
  await family.goto(`${urls.family}/family/category?categoryId=2`)
  const hospital = family.getByRole('radio', { name: /^锦江区人民医院/ })
  await hospital.click()
  await family.getByRole('radio', { name: /^专科护理增值/ }).click()
  await family.getByRole('checkbox', { name: /^吸痰护理/ }).click()
  await tap(family, '立即预约')
  await family.getByText(/^服务医院：锦江区人民医院/).waitFor()
  await family.getByLabel('医生姓名').fill('陈文远')
  for (const name of [/^已阅读并同意《居家养老/, /^已阅读并同意《医疗护理/]) {
    await family.getByRole('checkbox', { name }).click({ position: { x: 10, y: 12 } })
    await family.getByRole('checkbox', { name, checked: true }).waitFor()
  }
  await tap(family, /提交并预付/)
  await tap(family, '去支付')
  await family.getByRole('radio', { name: '支付宝' }).click()
  await tap(family, /^确认支付 ¥/)
  const [cashier] = await Promise.all([family.waitForEvent('popup'), tap(family, '确认支付')])
  await tap(cashier, '确认支付')
  await tap(family, '查看订单')
  const familySees = (status: string) => family.getByRole('heading', { name: status }).waitFor()
  await familySees('待接单')

  const { id } = backend.levers.records('service_orders').at(-1)!
  const nurse = clientOf(backend, { role: 'caregiver', phone: '13800000101' })
  const pushes = backend.levers.records('dispatch_pushes') as { order_id?: number }[]
  assert.ok(!pushes.some(({ order_id }) => order_id === id))
  assert.equal((await nurse('GET', `/api/v1/caregiver/orders/${id}`)).status, 404)

  const desk = await openConsole('/hospital', 'hospital')
  const openPage = (name: string) => desk.getByRole('link', { name, exact: true }).click()
  await openPage('全部医疗工单')
  await see(desk, '待医生评估')
  await tap(desk, '评估通过·派单')
  await tap(desk, '派单')
  await familySees('待上门')
  const { scheduled_date } = backend.levers.records('service_orders').at(-1) as OrderRecord
  if (scheduled_date! > localDate(Date.now())) {
    await see(desk, '上门当天可签到')
    backend.levers.setClock(`${scheduled_date}T09:00:00+08:00`)
  }
  // The nurse is on her way, with her phone.
  const phone = { role: 'admin', phone: '13800000231' } as const
  const ward = await open(`${urls.consoles}/hospital/orders`, phone)
  await see(ward, '吸痰护理')
  await see(ward, '林国栋')
  for (const [step, status, yes] of [
    ['上门签到', '待服务', '我已到场'],
    ['开始服务', '服务中'],
    ['完成服务', '已完成', '确认完成'],
  ] as const) {
    await tap(ward, step)
    if (yes) await tap(ward, yes)
    await familySees(status)
  }
  await see(ward, '服务完成')

  await openPage('电子知情协议签署记录')
  await see(desk, '林晓雯')
  await see(desk, 'IP：127.0.0.1')

  await openPage('对账结算')
  await see(desk, '暂无结算记录，可点击上方「生成结算台账」')
  // The field begins with the month of UTC, which lags behind China's.
  await desk.getByLabel('结算周期').fill(localDate(Date.now()).slice(0, 7))
  for (const createdCount of [1, 0]) {
    const [answer] = await Promise.all([
      desk.waitForResponse(/settlements\/generate/),
      tap(desk, '生成结算台账'),
    ])
    assert.deepEqual(await answer.json(), { createdCount })
    await see(desk, '平台抽佣 ¥25.20')
  }
  await desk.getByRole('cell', { name: '¥142.80' }).waitFor()
  await desk.getByRole('group', { name: '结算单数 1' }).waitFor()
})
