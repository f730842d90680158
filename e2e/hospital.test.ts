import assert from 'node:assert/strict'
import { clientOf } from '@backend/client'
import { localDate } from '@backend/core/clock'
import { see, standAtTheDoor, tap } from './gestures'
import { journey } from './journey'
import { bookNurse } from './road/booking'

journey('a hospital carries out the care that a family has booked with it', async (walk) => {
  const { open, openConsole, urls, backend } = walk
  const family = await open(`${urls.family}/family`, { role: 'family', phone: '13800000001' })
  await standAtTheDoor(family.context())
  await bookNurse(family, urls.family)
  const familySees = (status: string) => family.getByRole('heading', { name: status }).waitFor()

  const { id } = backend.levers.records('service_orders').at(-1)!
  const nurse = clientOf(backend, { role: 'caregiver', phone: '13800000101' })
  const pushes = backend.levers.records('dispatch_pushes') as { order_id?: number }[]
  assert.ok(!pushes.some(({ order_id }) => order_id === id))
  assert.equal((await nurse('GET', `/api/v1/caregiver/orders/${id}`)).status, 404)

  const desk = await openConsole('/hospital', 'hospital')
  // An entry also says how much waits there.
  const openPage = (name: string) =>
    desk.getByRole('link', { name: new RegExp(`^${name}(，|$)`) }).click()
  await openPage('全部医疗工单')
  await see(desk, '待医生评估')
  await tap(desk, '评估通过·派单')
  await tap(desk, '确认通过')
  await tap(desk, '派单')
  await familySees('待上门')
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
